import type { ConnectionStatusReport } from '../contract/connection';
import type { Account } from './session';

/** What the connection itself adds to the account that the server told it. */
export type OwnStatus = Omit<ConnectionStatusReport, keyof Account>;

/** Keeps the connection's status and tells its owner about every change. */
export class StatusReporter {
  account: Account = {};
  own: OwnStatus = { online: false, suspended: false };
  private listeners: ((online: boolean) => void)[] = [];

  constructor(
    private readonly now: () => number,
    private readonly onstatus: (status: ConnectionStatusReport) => void,
  ) {}

  /** How the present attempt ends: online, or not. */
  untilReport(): Promise<boolean> {
    return new Promise((resolve) => this.listeners.push(resolve));
  }

  report(changes: Partial<OwnStatus>): void {
    const now = this.now();
    const switched = changes.online !== undefined && changes.online !== this.own.online;
    this.own = {
      ...this.own,
      ...changes,
      ...(switched && { lastOnlineDateTime: now, lastOfflineDateTime: now }),
    };
    if (changes.online !== undefined) {
      for (const listener of this.listeners.splice(0)) listener(this.own.online);
    }
    this.onstatus({ mfaRequired: false, ...this.account, ...this.own });
  }
}
