import type { ApiClientService } from '#api/contract/api-client';
import type { ClearLocalStorageMode, LoginService } from '#api/contract/login';
import type { Remover } from '#foundation/contract/events';
import type { IpcBase } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { TranslateService } from '#foundation/contract/texts';
import { type LogoutReason, LogoutService } from '#host/contract/logout';
import type { WindowManagementService } from '#host/contract/windows';

const logoutMsecs = 10_000;
const lookAgainMsecs = 1000;

const log = getLogger('LogoutService');

export interface LogoutSurroundings {
  readonly login: LoginService;
  readonly api: ApiClientService;
  readonly texts: TranslateService;
  /** Absent in a browser, which nobody quits from within. */
  readonly windows?: WindowManagementService;
  /** Lets the guard forget what a closed window had registered. */
  readonly ipc?: IpcBase;

  /**
   * Answers false as well when the question disappears unanswered, or no logout would ever be possible again. It is
   * `obsolete` when nothing speaks against it any more.
   */
  readonly ask: (
    reason: LogoutReason,
    messages: readonly string[],
    obsolete: AbortSignal,
  ) => Promise<boolean>;
  /** Runs what tells the server, or the host, once nobody speaks any more. */
  readonly end: (tell: () => void) => Promise<void>;
  /** What a logout would cost in pages that share the login without sharing this guard. */
  readonly lossesElsewhere?: () => Promise<readonly string[]>;
  readonly hasOpenCall?: () => boolean;
  readonly downloadsUpdate?: () => boolean;
}

/** The guard itself. One instance decides for the whole application, so that nobody is asked twice. */
export class LogoutServiceImpl extends LogoutService {
  private readonly messages = new Map<string, string>();
  private readonly watched = new Set<number>();
  private count = 0;
  private confirming = false;

  constructor(
    private readonly windowId: string,
    private readonly around: LogoutSurroundings,
  ) {
    super();
  }

  async logout(confirm: boolean, removeDevice: boolean, clear: ClearLocalStorageMode): Promise<boolean> {
    const { lossesElsewhere, texts } = this.around;
    const losses = (await lossesElsewhere?.())?.join(' ');
    const elsewhere = losses ? [texts.getTranslation('logoutConfirmation.otherTab', losses)] : [];
    return (await this.mayEnd('UserLogout', confirm, elsewhere)) && this.forceLogout(removeDevice, clear);
  }

  async quit(confirm: boolean): Promise<boolean> {
    const may = await this.mayEnd('AppClose', confirm);
    if (may) this.forceQuit();
    return may;
  }

  async confirmLogoutOrClose(reason: LogoutReason): Promise<boolean> {
    return this.confirm(reason, () => this.preventingMessages());
  }

  async confirmWindowClose(window: number): Promise<boolean> {
    return this.confirm('WindowClose', () =>
      [...this.messages].flatMap(([id, message]) => (id.startsWith(`${window}_`) ? message : [])),
    );
  }

  private async confirm(reason: LogoutReason, findMessages: () => readonly string[]): Promise<boolean> {
    const messages = findMessages();
    log.i(`${messages.length} messages speak against ${reason}`)();
    if (!messages.length) return true;
    if (this.confirming) {
      log.i(`Not asking about ${reason}: another question is open`)();
      return false;
    }
    this.confirming = true;
    const obsolete = new AbortController();
    const timer = setInterval(() => findMessages().length || obsolete.abort(), lookAgainMsecs);
    try {
      return await this.around.ask(reason, messages, obsolete.signal);
    } finally {
      clearInterval(timer);
      this.confirming = false;
    }
  }

  /** True once the server has ended the login: without its answer the next start would be logged in. */
  async forceLogout(removeDevice: boolean, clear: ClearLocalStorageMode): Promise<boolean> {
    const done = PromiseHelper.timeoutPromise(this.around.api.onLogoutDone.awaitNextEvent(), logoutMsecs);
    try {
      await this.around.end(() => this.around.login.logout(removeDevice, clear));
      await done;
      return true;
    } catch (error) {
      log.reason('The server did not confirm the logout', error)();
      return false;
    }
  }

  forceQuit(): void {
    void this.around.end(() => this.around.windows?.forceQuit());
  }

  preventLogout(message: string): Remover {
    const id = `${this.windowId}_${++this.count}`;
    this.addPreventLogoutMessage(id, message);
    return () => this.removePreventLogoutMessage(id);
  }

  addPreventLogoutMessage(id: string, message: string): void {
    this.messages.set(id, message);
    this.forgetWithWindow(Number(id.split('_')[0]));
  }

  removePreventLogoutMessage(id: string): void {
    this.messages.delete(id);
  }

  async getLogoutPreventingMessages(): Promise<string[]> {
    return this.preventingMessages();
  }

  preventingMessages(): string[] {
    const { texts, hasOpenCall, downloadsUpdate } = this.around;
    const messages = [...this.messages.values()];
    if (hasOpenCall?.()) messages.push(texts.getTranslation('logoutConfirmation.openWebRtcCall'));
    if (downloadsUpdate?.()) messages.push(texts.getTranslation('logoutConfirmation.updateDownloading'));
    return messages;
  }

  private async mayEnd(
    reason: LogoutReason,
    confirm: boolean,
    elsewhere: readonly string[] = [],
  ): Promise<boolean> {
    const findMessages = () => [...this.preventingMessages(), ...elsewhere];
    return confirm ? this.confirm(reason, findMessages) : findMessages().length === 0;
  }

  /** A window that crashed in the middle of an upload must not prevent every logout to come. */
  private forgetWithWindow(window: number): void {
    const { ipc } = this.around;
    if (!ipc || Number.isNaN(window) || this.watched.has(window)) return;
    this.watched.add(window);
    ipc.registerOnWindowReset(window, () => {
      this.watched.delete(window);
      for (const id of this.messages.keys()) if (id.startsWith(`${window}_`)) this.messages.delete(id);
    });
  }
}
