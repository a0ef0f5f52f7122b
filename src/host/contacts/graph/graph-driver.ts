import { defer } from 'rxjs';
import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import {
  type Addressbook,
  allContacts,
  type ProviderCapabilities,
  type ProviderEntryFindResult,
  type ProviderReady,
} from '../../contract/addressbooks';
import type { AvailableDriver, ProviderConfig } from '../../contract/local-addressbook-service';
import { serializeSearchRequests } from '../drivers/serialize';
import {
  type FindSettingsByAddressbook,
  isLoadImages,
  type LocalAddressbookDriver,
  type LocalAddressbookProvider,
  type ProviderConfigStore,
} from '../service/provider';
import { GraphClient } from './graph-client';
import { type GraphTexts, MsGraphApi } from './graph-contacts';
import { orgContacts } from './graph-entries';
import type { GraphSignIn } from './sign-in';
import { ConfigCachePlugin, type GraphConfig } from './token-cache';

const log = getLogger('MsGraphAddressbookDriver');

const providerCapabilities: ProviderCapabilities = {
  listAllSupport: 'OneAddressbook',
  textSearchSupport: 'OneOrNoAddressbook',
  maxPageSize: 100,
};

export interface GraphSurroundings {
  readonly orgContacts: boolean;
  readonly texts: () => GraphTexts;
  readonly clock: Clock;
  readonly createSignIn: (cachePlugin: ConfigCachePlugin) => GraphSignIn;
  readonly fetch?: typeof globalThis.fetch;
}

/** Accounts with Microsoft, as many as the user has. */
export class MsGraphAddressbookDriver implements LocalAddressbookDriver {
  readonly available: DataEventDispatcher<readonly AvailableDriver[]>;

  constructor(
    private readonly driverName: string,
    private readonly around: GraphSurroundings,
  ) {
    this.available = new DataEventDispatcher<readonly AvailableDriver[]>([
      { driverName, needsConsent: true },
    ]);
  }

  getDriverNames = () => [this.driverName];

  async createProvider(
    id: string,
    _driverName: string,
    config: ProviderConfig,
    configStore: ProviderConfigStore,
    allowInteractive: boolean,
  ): Promise<LocalAddressbookProvider> {
    const account = new MsGraphDriverAddressbookConnection(id, config, configStore, this.around);
    await account.login(allowInteractive);
    return serializeSearchRequests(account);
  }

  async onDestroy(): Promise<void> {}
}

/** What went wrong with a login, as far as users can do something about it. */
function mapped(error: unknown): unknown {
  const { errorCode, message } = error as { errorCode?: string; message?: string };
  const code = errorCode ?? message;
  if (code !== 'access_denied' && code !== 'window_closed') return undefined;
  return RejectionReason.from(code, {
    hideReason: true,
    titleKey: `localAddressbook.driver.error.${code === 'access_denied' ? 'accessDenied.' : ''}withDriverName`,
    silentError: code === 'window_closed',
  });
}

class MsGraphDriverAddressbookConnection implements LocalAddressbookProvider {
  readonly readyToUse = new DataEventDispatcher<ProviderReady>({
    requiresAuth: false,
    readyForListAddressbooks: false,
    providerCapabilities: {},
  });

  private readonly tokens: ConfigCachePlugin;
  private readonly client: GraphClient;
  private readonly api: MsGraphApi;
  private signIn: GraphSignIn;
  private addressbooks: readonly Addressbook[] | undefined;
  /** The directory can only be read on from where the last page has ended. */
  private orgImport: { readonly firstIndex: number; readonly nextLink?: string } | undefined;

  constructor(
    private readonly providerId: string,
    config: GraphConfig,
    store: ProviderConfigStore,
    private readonly around: GraphSurroundings,
  ) {
    this.tokens = new ConfigCachePlugin(config, store);
    this.signIn = around.createSignIn(this.tokens);
    this.client = new GraphClient(() => this.getAccessToken(), around.clock, around.fetch);
    this.api = new MsGraphApi(providerId, this.client, around.texts);
  }

  /** Without the user, an account that is not open any more stays and says that it needs a login. */
  async login(allowInteractive: boolean): Promise<void> {
    const known = await this.signIn.knownAccount();
    if (known !== undefined || !allowInteractive) this.publish(known, known === undefined);
    else this.publish(await this.askUser(), false);
  }

  async performAction(): Promise<void> {
    await this.signOut();
    try {
      await this.login(true);
    } catch (error) {
      log.w(`Renew auth failed for ${this.providerId}`, error)();
      this.publish(this.readyToUse.value?.providerName, true);
    }
  }

  async reconfigure(config: GraphConfig): Promise<void> {
    await this.tokens.updateConfig(config);
    this.signIn = this.around.createSignIn(this.tokens);
    this.client.forgetToken();
  }

  findAddressbooks(force: boolean) {
    return defer(async () => ({ providerId: this.providerId, list: await this.listAddressbooks(force) }));
  }

  findByText(
    text: string | undefined,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    _countAll: boolean,
    settings: FindSettingsByAddressbook,
  ) {
    const book = addressbooks?.[0];
    const withPictures = book?.addressbookId !== orgContacts && this.isLoadImages(settings, book);
    const { api } = this;
    const list = () => this.list(book, firstIndex, pageSize);
    return defer(async function* () {
      if (text) yield api.result([], book);
      const found = text ? (await api.search(text, book, pageSize)).result : await list();
      yield found;
      if (withPictures) yield* api.withPictures(found);
    });
  }

  // An account has no index of numbers: once its contacts have been imported, they are found by them.
  findByNumber = async () => undefined;
  updateNumberContext = async () => {};
  onDestroy = async () => this.client.forgetToken();

  private isLoadImages(settings: FindSettingsByAddressbook, book: Addressbook | undefined): boolean {
    if (this.tokens.config.disableProfilePics) return false;
    return isLoadImages(settings, [book?.addressbookId ?? allContacts], this.providerId);
  }

  private async listAddressbooks(force: boolean): Promise<readonly Addressbook[]> {
    if (force || !this.addressbooks) {
      this.addressbooks = await this.api.queryAddressBooks(this.around.orgContacts);
    }
    return this.addressbooks;
  }

  private async list(
    book: Addressbook | undefined,
    firstIndex: number,
    pageSize: number,
  ): Promise<ProviderEntryFindResult> {
    if (!book) throw new Error('An account is read one address book at a time');
    if (book.addressbookId !== orgContacts) {
      return (await this.api.listPersonal(book, firstIndex, pageSize)).result;
    }
    const running = firstIndex ? this.orgImport : undefined;
    if (firstIndex && running?.firstIndex !== firstIndex) throw new Error('This import has to begin anew');
    const { result, nextLink } = await this.api.listOrg(book, pageSize, running?.nextLink);
    this.orgImport = { firstIndex: firstIndex + pageSize, nextLink };
    return result;
  }

  private async askUser(): Promise<string> {
    try {
      return await this.signIn.logIn();
    } catch (error) {
      const reason = mapped(error);
      if (reason) throw reason;
      log.w('Retrying graph login after token cache wipe', error)();
      await this.signOut();
      return this.signIn.logIn().catch((second) => {
        throw mapped(second) ?? second;
      });
    }
  }

  private async signOut(): Promise<void> {
    await this.tokens.wipeTokenCache();
    this.signIn = this.around.createSignIn(this.tokens);
    this.client.forgetToken();
  }

  private async getAccessToken(): Promise<string> {
    try {
      return await this.signIn.getAccessToken();
    } catch (error) {
      // Anything else, such as a missing network, passes by itself.
      if ((error as Error).name === 'InteractionRequiredAuthError') {
        this.publish(this.readyToUse.value?.providerName, true);
      }
      throw error;
    }
  }

  private publish(providerName: string | undefined, requiresAuth: boolean): void {
    this.readyToUse.triggerIfChanged({
      providerName,
      requiresAuth,
      readyForListAddressbooks: true,
      providerCapabilities,
    });
  }
}
