import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ApiImpl } from '../api-state';
import type { MainWindowService, TimelineRequest } from '../contract/main-window';
import type { Window } from './window';

const log = getLogger('OpenContent');

export interface MainWindows {
  all(): readonly Window[];
  create(reason: string): Window | undefined;
  /** Opens or focuses the Login window if one is needed. */
  login(): void;
  service(window: Window): MainWindowService;
}

/** Shows contacts, documents, settings and timelines in a main window, and opens one if there is none. */
export class OpenContent {
  private awaitedUrl: string | undefined;

  constructor(
    private readonly windows: MainWindows,
    private readonly api: Pick<ApiImpl, 'ready' | 'onOnline'>,
  ) {}

  openContacts(searchTerm = '', listType?: string): void {
    this.inMainWindow('contact list', (window) => window.openContacts(searchTerm, listType));
  }

  openDocumentation(file: string, chapter?: string): void {
    this.inMainWindow('documentation', (window) => window.openDocumentation(file, chapter));
  }

  openUserApp(userId: number): void {
    this.inMainWindow('own user', (window) => window.openUser(userId));
  }

  openUnifiedSettings(section?: string, profileOnly?: boolean): void {
    this.inMainWindow('unified settings', (window) => window.openSettings(section, profileOnly));
  }

  /** Somebody may have to log in first, and that takes as long as it takes. */
  async openAppUrl(url: string): Promise<void> {
    this.awaitedUrl = url;
    if (!this.api.ready) {
      this.windows.login();
      await this.api.onOnline.awaitValue(true);
    }
    // Only the link asked for last still matters by then.
    if (url !== this.awaitedUrl) return;
    this.awaitedUrl = undefined;
    this.inMainWindow('app url', (window) => window.openAppUrl(url));
  }

  openTimeline(jid: string, room: boolean): Promise<void> {
    if (jid.indexOf('@') === 0 || !jid) {
      log.w('Attempt to open a timeline for an invalid jid')();
      return Promise.resolve();
    }
    return this.showTimeline({ kind: 'chat', jid, room });
  }

  openOwnTimeline = () => this.showTimeline({ kind: 'own' });
  openCallsTimeline = () => this.showTimeline({ kind: 'calls' });

  openTimelineWithSettings(settings: Readonly<Record<string, unknown>>): Promise<void> {
    return this.showTimeline({ kind: 'settings', settings });
  }

  /** The first window, one after the other, that answers true. */
  async queryWindows(check: (window: Window) => Promise<boolean>): Promise<Window | undefined> {
    for (const window of [...this.windows.all()]) {
      if (window.destroyed || window.closeRequested) continue;
      try {
        // A page that is still loading would keep all others waiting.
        if (await PromiseHelper.timeoutPromise(check(window))) return window;
      } catch (error) {
        log.reason(`Question to ${window}`, error, { logErrorAsWarn: true })();
      }
    }
    return undefined;
  }

  private async showTimeline(timeline: TimelineRequest): Promise<void> {
    const what = `${timeline.kind} timeline`;
    if (!this.ready(what)) return;
    const showing = await this.queryWindows((window) => this.windows.service(window).focusTimeline(timeline));
    if (showing) showing.show();
    else this.inMainWindow(what, (window) => window.openTimeline(timeline));
  }

  private inMainWindow(what: string, open: (window: MainWindowService) => void): void {
    if (!this.ready(what)) return;
    // What is sent to a new window waits until its page listens.
    const window = this.windows.all()[0] ?? this.windows.create(what);
    if (!window) return;
    open(this.windows.service(window));
    window.show();
  }

  private ready(what: string): boolean {
    if (!this.api.ready) log.w(`Can't open ${what}. Api not ready yet.`)();
    return this.api.ready;
  }
}
