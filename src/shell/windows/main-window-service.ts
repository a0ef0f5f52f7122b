import { untracked } from '@angular/core';
import { MainWindowService, type TimelineRequest } from '#host/contract/main-window';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';

type Parameters = Readonly<Record<string, string | number | boolean | undefined>>;

/** Does in this window what the host asks for: it opens the same links that people send each other. */
export class MainWindowServiceImpl extends MainWindowService {
  constructor(
    private readonly layout: LayoutManager,
    private readonly links: AppFromUrlOpenerService,
    readonly startCall: (target: string, source?: string) => Promise<void>,
  ) {
    super();
  }

  openContacts(search: string, list?: string): void {
    this.open('Contacts', { search, list });
  }

  openDocumentation(article: string, chapter?: string): void {
    this.open('Docu', { article, chapter });
  }

  openAppUrl(url: string): void {
    void this.layout.awaitFullyLoaded().then(() => this.links.openAppFromUrl(url));
  }

  openUser(id: number): void {
    this.open('User', { id });
  }

  openSettings(section?: string, profile?: boolean): void {
    this.open('UnifiedSettingsApp', { section, profile });
  }

  openTimeline(timeline: TimelineRequest): void {
    this.open('Timeline', timelineParameters(timeline));
  }

  async focusTimeline(timeline: TimelineRequest): Promise<boolean> {
    return this.links.focusAppFromUrl(linkTo('Timeline', timelineParameters(timeline)));
  }

  focusGlobalSearch(): void {
    this.open('GlobalSearch', {});
  }

  async closeCurrentTab(): Promise<boolean> {
    const tab = untracked(this.layout.centerAppRef);
    tab?.closeByUser();
    return !!tab;
  }

  private open(app: string, parameters: Parameters): void {
    this.openAppUrl(linkTo(app, parameters));
  }
}

function timelineParameters(timeline: TimelineRequest): Parameters {
  switch (timeline.kind) {
    case 'own':
      return {};
    case 'calls':
      return { call: true };
    case 'settings':
      return { call: true, settings: JSON.stringify(timeline.settings) };
    case 'chat':
      return { jid: timeline.jid, room: timeline.room || undefined };
  }
}

function linkTo(app: string, parameters: Parameters): string {
  const given = Object.entries(parameters).filter(([, value]) => value !== undefined && value !== '');
  return `?${new URLSearchParams([['app', app], ...given.map(([name, value]) => [name, String(value)])])}`;
}
