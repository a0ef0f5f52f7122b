import type { ConnectionStatusReport } from '#api/contract/connection';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';

export interface OnlineUser {
  readonly userId?: number;
  readonly userName?: string;
}

export interface ApiReport
  extends Partial<
    Pick<ConnectionStatusReport, 'online' | 'suspended' | 'mfaRequired' | 'userId' | 'userName'>
  > {
  /** Whether the server asks for a login. */
  readonly loginRequired?: boolean;
  readonly dataUrl?: string;
}

interface Reactions {
  /** The connection works and nothing more is needed. */
  readonly wentOnline: () => void;
  readonly cameBackOnline: () => void;
}

const log = getLogger('ApiState');

/** So long a wish from outside waits for the login. */
const patienceMsecs = 25_000;

/** What the host knows of the server connection, which lives in the Api window. */
export class ApiImpl {
  readonly onOnline = new DataEventDispatcher<boolean>(false);
  readonly onLoginOrMfaRequired = new DataEventDispatcher<boolean>(false);
  readonly onOnlineUserName = new DataEventDispatcher<OnlineUser | undefined>();

  private report: ApiReport = {};
  private wasOnline = false;

  constructor(private readonly reactions: Reactions) {}

  get online(): boolean {
    return !!this.onOnline.value;
  }

  get mfaRequired(): boolean {
    return !!this.report.mfaRequired;
  }

  get loginOrMfaRequired(): boolean {
    return !!this.onLoginOrMfaRequired.value;
  }

  get userLoggedIn(): boolean {
    return !!this.report.userName && !this.report.loginRequired;
  }

  /** Whoever needs the server now may ask it. */
  get ready(): boolean {
    return this.online && !this.loginOrMfaRequired;
  }

  /** Fails when it takes too long for whoever waits. */
  untilOnline(): Promise<void> {
    return PromiseHelper.timeoutPromise(this.onOnline.awaitValue(true), patienceMsecs);
  }

  isMyDataUrl(url: string): boolean {
    const { dataUrl } = this.report;
    return !!dataUrl && url.startsWith(dataUrl);
  }

  triggerApiOnline(report: ApiReport): void {
    this.report = report;
    const online = !!report.online && !report.mfaRequired;
    const changed = online !== this.online;
    this.onLoginOrMfaRequired.triggerIfChanged(!!report.loginRequired || !!report.mfaRequired);
    if (changed && online) {
      this.reactions.wentOnline();
      if (this.wasOnline) this.reactions.cameBackOnline();
      this.wasOnline = true;
    }
    if (changed) {
      const { suspended = false, mfaRequired = false } = report;
      log.i(`API now ${online ? 'online' : 'offline'}`, { online: report.online, suspended, mfaRequired })();
    }
    this.onOnline.triggerIfChanged(online);
    this.triggerOnlineUsername();
  }

  private triggerOnlineUsername(): void {
    const { userId, userName } = this.report;
    this.onOnlineUserName.triggerIfChanged(this.online ? { userId, userName } : undefined);
  }
}
