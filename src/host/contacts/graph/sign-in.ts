import type { PublicClientApplication } from '@azure/msal-node';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ConfigCachePlugin } from './token-cache';

const log = getLogger('MsGraphSignIn');

/** A browser tells nobody that its window was closed. */
const patienceMsecs = 10 * 60_000;

export interface GraphApplication {
  /** As administrators have registered this application with Microsoft. */
  readonly clientId: string;
  readonly tenantId?: string;
  readonly orgContacts?: boolean;
}

/** Opens one account. */
export interface GraphSignIn {
  /** The account that is open already, without asking anybody. */
  knownAccount(): Promise<string | undefined>;
  /** Lets the user log in, and answers whose account it is. */
  logIn(): Promise<string>;
  getAccessToken(): Promise<string>;
}

/** Microsoft's own library, with the login in the user's browser. */
export class MicrosoftSignIn implements GraphSignIn {
  private application: Promise<PublicClientApplication> | undefined;

  constructor(
    private readonly registered: GraphApplication,
    private readonly cachePlugin: ConfigCachePlugin,
    private readonly openBrowser: (url: string) => Promise<void>,
  ) {}

  async knownAccount(): Promise<string | undefined> {
    const account = await this.account();
    return account && (account.name || account.username);
  }

  async logIn(): Promise<string> {
    const { openBrowser } = this;
    const application = await this.load();
    const login = application.acquireTokenInteractive({ scopes: this.scopes, openBrowser });
    const { account } = await PromiseHelper.timeoutPromise(login, patienceMsecs, 'window_closed');
    return account?.name || account?.username || '';
  }

  async getAccessToken(): Promise<string> {
    const account = await this.account();
    if (!account) throw new Error('Nobody is logged in');
    const application = await this.load();
    return (await application.acquireTokenSilent({ scopes: this.scopes, account })).accessToken;
  }

  private get scopes(): string[] {
    const forAll = ['User.Read', 'Contacts.Read'];
    return this.registered.orgContacts ? [...forAll, 'OrgContact.Read.All'] : forAll;
  }

  private async account() {
    const application = await this.load();
    const [account] = await application.getTokenCache().getAllAccounts();
    return account;
  }

  private load(): Promise<PublicClientApplication> {
    this.application ??= this.create();
    return this.application;
  }

  /** Loaded when there is an account, as most people have none. */
  private async create(): Promise<PublicClientApplication> {
    const { LogLevel, PublicClientApplication } = await import('@azure/msal-node');
    const { clientId, tenantId = 'organizations' } = this.registered;
    const loggerCallback = (level: number, message: string) => {
      if (level === LogLevel.Error) log.e(message)();
      else if (level === LogLevel.Warning) log.w(message)();
      else if (level === LogLevel.Info) log.i(message)();
      else log.d(message)();
    };
    return new PublicClientApplication({
      auth: { clientId, authority: `https://login.microsoftonline.com/${encodeURIComponent(tenantId)}` },
      cache: { cachePlugin: this.cachePlugin },
      system: { loggerOptions: { loggerCallback, piiLoggingEnabled: false, logLevel: LogLevel.Warning } },
    });
  }
}
