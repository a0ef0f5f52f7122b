import type { LoginService } from '#api/contract/login';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StorageService } from '#foundation/contract/storage';
import { type CustomBranding, isEmpty, readBranding } from './custom-branding';

const retries = 6;
const retryMsecs = 2500;
const stored = { name: 'custom-branding-info', storageType: 'Local' } as const;

const log = getLogger('CustomBrandingService');

export interface BrandingSurroundings {
  readonly login: LoginService;
  readonly storage: StorageService;
  readonly clock: Clock;
  readonly fetch: (url: string) => Promise<Response>;
  /** The address that an administrator configured, for as long as no other is known. */
  readonly defaultUrl?: IDataEvent<string | undefined>;
  /** Where the page comes from, in a browser. */
  readonly pageOrigin?: string;
}

/** Finds the branding of the server, then that of the user's tenant. Nothing ever waits for it. */
export class CustomBrandingService {
  private readonly branding = new DataEventDispatcher<CustomBranding>();
  readonly onCustomBranding: IDataEvent<CustomBranding> = this.branding.expose();

  /** Every address is asked once. */
  private readonly answers = new Map<string, Promise<CustomBranding | undefined>>();
  /** Whose look is shown. */
  private shownServer: string | undefined;
  private readonly removers: readonly Remover[];

  constructor(private readonly around: BrandingSurroundings) {
    const { login, storage, defaultUrl } = around;
    storage.addStorageProperty(stored);
    const last = readBranding(storage.getValue(stored.name) || '{}');
    // The last known look, until the server answers.
    if (last && !isEmpty(last) && !this.isForeign()) this.show(last);
    const load = () => void this.load();
    this.removers = [
      login.onLoggedInChanged.on(load),
      login.user.on(load),
      defaultUrl?.on(load) ?? (() => {}),
    ];
    if (this.baseUrl()) load();
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private async load(): Promise<void> {
    const baseUrl = this.baseUrl();
    // A link can name any server, and who is logged in there only that server says: dressed as the company's own, it
    // could ask for its passwords.
    if (!baseUrl || this.isForeign()) {
      this.show({});
      return;
    }
    const address = `${baseUrl}v2/branding/branding`;
    const tenant = this.tenant();
    const [general, own] = await Promise.all([
      this.read(`${address}.json`),
      tenant ? this.read(`${address}-${tenant}.json`) : undefined,
    ]);
    // Meanwhile another server may have been chosen, or somebody else logged in.
    if (baseUrl !== this.baseUrl() || tenant !== this.tenant()) return;
    if (tenant) this.show(own && !isEmpty(own) ? own : general);
    // After a logout the look stays until the next user is known, and at the start until it is clear whose it is.
    else if (baseUrl === this.shownServer || this.awaitsUser()) return;
    else this.show(general);
    this.shownServer = baseUrl;
  }

  private isForeign(): boolean {
    const { pageOrigin } = this.around;
    const baseUrl = this.baseUrl();
    return !!pageOrigin && !!baseUrl && URL.parse(baseUrl)?.origin !== pageOrigin;
  }

  private awaitsUser(): boolean {
    const { onLoggedInChanged, user } = this.around.login;
    const status = onLoggedInChanged.value;
    return !!this.branding.value && (!status || (status === 'Authenticated' && !user.value));
  }

  private tenant(): number {
    return this.around.login.user.value?.userTenantId ?? 0;
  }

  private baseUrl(): string | undefined {
    const { login, defaultUrl } = this.around;
    const configured = defaultUrl?.value?.trim();
    const url = login.baseUrl ?? (configured && `https://${configured.replace(/^https?:(\/\/)?/, '')}`);
    return url?.replace(/\/?$/, '/');
  }

  private read(address: string): Promise<CustomBranding | undefined> {
    const answer =
      this.answers.get(address) ?? this.fetch(address).then((text) => readBranding(text ?? '{}'));
    this.answers.set(address, answer);
    return answer;
  }

  private async fetch(address: string): Promise<string | undefined> {
    const { clock, fetch } = this.around;
    for (let attempt = 0; attempt <= retries; attempt++) {
      if (attempt) await new Promise<void>((resolve) => clock.after(retryMsecs, resolve));
      const answer = await fetch(address).catch(() => undefined);
      const text = answer?.ok && (await answer.text());
      if (text) return text;
      if (answer?.status === 404) break;
    }
    log.i(`No custom branding at ${address}`)();
    return undefined;
  }

  private show(branding: CustomBranding | undefined): void {
    if (!branding || EqualityHelper.equals(this.branding.value, branding)) return;
    this.branding.trigger(branding);
    // The next start shows it before any server answers.
    if (!this.isForeign()) this.around.storage.setProperty(stored.name, JSON.stringify(branding));
  }
}
