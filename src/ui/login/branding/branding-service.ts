import type { LoginService } from '../../../api/contract/login';
import type { Clock } from '../../../foundation/clock';
import { DataEventDispatcher, type IDataEvent, type Remover } from '../../../foundation/contract/events';
import { getLogger } from '../../../foundation/contract/logging';
import type { StorageService } from '../../../foundation/contract/storage';
import { type CustomBranding, nextBranding, readBranding } from './custom-branding';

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
}

/** Finds the branding of the server, then that of the user's tenant. Nothing ever waits for it. */
export class CustomBrandingService {
  private readonly branding = new DataEventDispatcher<CustomBranding>();
  readonly onCustomBranding: IDataEvent<CustomBranding> = this.branding.expose();

  /** Every address is asked once. */
  private readonly requests = new Map<string, Promise<void>>();
  private readonly removers: readonly Remover[];

  constructor(private readonly around: BrandingSurroundings) {
    const { login, storage, defaultUrl } = around;
    storage.addStorageProperty(stored);
    this.showStored(storage.getValue(stored.name));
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

  /** In this order, as the tenant's answer goes before the general one. */
  private async load(): Promise<void> {
    const baseUrl = this.baseUrl();
    if (!baseUrl) {
      this.parseResponse(undefined, false);
      return;
    }
    const address = `${baseUrl}v2/branding/branding`;
    await this.request(`${address}.json`, false);
    const tenant = this.around.login.user.value?.userTenantId ?? 0;
    if (tenant > 0 && baseUrl === this.baseUrl()) await this.request(`${address}-${tenant}.json`, true);
  }

  private baseUrl(): string | undefined {
    const { login, defaultUrl } = this.around;
    const configured = defaultUrl?.value?.trim();
    const url = login.baseUrl ?? (configured && `https://${configured.replace(/^https?:(\/\/)?/, '')}`);
    return url?.replace(/\/?$/, '/');
  }

  private request(address: string, ofTenant: boolean): Promise<void> {
    const known = this.requests.get(address);
    if (known) return known;
    const request = this.fetch(address).then((text) => {
      // Meanwhile another server may have been chosen.
      if (address.startsWith(this.baseUrl() ?? '-')) this.parseResponse(text, ofTenant);
      else this.requests.delete(address);
    });
    this.requests.set(address, request);
    return request;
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

  private parseResponse(text: string | undefined, ofTenant: boolean): void {
    const answer = text ? readBranding(text) : {};
    if (!answer) return;
    const next = nextBranding(this.branding.value, answer, ofTenant);
    if (!next) return;
    this.branding.trigger(next);
    this.around.storage.setValue(stored.name, JSON.stringify(next));
  }

  /** The last known look, until the server answers. */
  private showStored(text: string): void {
    if (text && text !== '{}') this.parseResponse(text, false);
  }
}
