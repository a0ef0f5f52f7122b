import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ApiImpl } from '../api-state';
import type { Window } from './window';

const log = getLogger('LoginFlow');

/** So long the Api window's page may take to tell who is logged in, before the user is asked. */
const graceMsecs = 5000;

/** The last report of the login may arrive after the window has closed. */
const checkMsecs = [100, 2500];

export interface LoginWindows {
  /** Opens or focuses it, if a login is needed or the check is skipped. */
  createLoginWindow(skipApiCheck?: boolean): boolean;
  loginWindow(): Window | undefined;
  openMainWindow(reason: string): void;
  /** Those in which nobody can work without a login. */
  closeWorkWindows(): void;
}

/** The way from the program's start, or a logout, to the first main window. */
export class LoginFlow {
  /** The user's wish. Without a value the main window waits until the pages have told it. */
  readonly openTqWindowOnOnline = new DataEventDispatcher<boolean | undefined>();
  /** Set by an administrator: nothing opens by itself. */
  stayInBackground = false;
  /** False while a remembered login may still come through. */
  loginStateKnown = false;
  private wasOnline = false;

  constructor(
    private readonly windows: LoginWindows,
    private readonly api: ApiImpl,
  ) {
    api.onLoginOrMfaRequired.on((required) => {
      if (!required) return;
      this.loginStateKnown = true;
      windows.createLoginWindow();
    });
    api.onOnline.on((online) => online && this.online());
  }

  /** Right after booting, loading the Api window's page alone may take longer than that. */
  async started(pageLoaded: Promise<void> | undefined): Promise<void> {
    await pageLoaded?.catch(() => {});
    await PromiseHelper.delay(graceMsecs);
    if (this.loginStateKnown) return;
    this.loginStateKnown = true;
    if (!this.api.userLoggedIn) this.windows.createLoginWindow(true);
  }

  async loginWindowClosed(): Promise<void> {
    for (const msecs of checkMsecs) {
      await PromiseHelper.delay(msecs);
      if (!this.api.userLoggedIn || this.api.loginOrMfaRequired) continue;
      await this.createTqWindowOnOnline('login');
      return;
    }
    log.i('The login window was closed without a login')();
    if (!this.windows.loginWindow()) this.windows.closeWorkWindows();
  }

  async createTqWindowOnOnline(reason: string): Promise<void> {
    const open = await this.openTqWindowOnOnline.awaitDefined();
    if (open && this.stayInBackground)
      log.i('No main window, as the application is to stay in the background')();
    else if (open) this.windows.openMainWindow(reason);
  }

  private online(): void {
    this.loginStateKnown = true;
    const firstTime = !this.wasOnline;
    this.wasOnline = true;
    const login = this.windows.loginWindow();
    // Its closing leads to the main window.
    if (login && this.api.userLoggedIn) login.close();
    else if (firstTime) void this.createTqWindowOnOnline('online');
  }
}
