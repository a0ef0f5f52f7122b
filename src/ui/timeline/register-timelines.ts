import { inject } from '@angular/core';
import { TypeRegistryService } from '../shell/contract/type-registry';
import { AppFromUrlOpenerService } from '../shell/contract/url-apps';
import { callHistoryApp, callProblemApp, sendFaxApp, tasksApp } from './contract/apps';
import { TimelineOpenService, type TimelineSettings, timelineApp } from './contract/open';
import { filterMenuApp } from './menu/filter-menu';

/** Makes timelines known to the window, also those that links lead to. */
export function registerTimelines(): void {
  inject(TypeRegistryService).addAppType(
    timelineApp,
    callHistoryApp,
    filterMenuApp,
    callProblemApp,
    tasksApp,
    sendFaxApp,
  );
  const timelines = inject(TimelineOpenService);

  const open = (query: URLSearchParams) => {
    const [jid, settings] = [query.get('jid'), settingsIn(query)];
    if (settings) return timelines.openTimelineWithSettings(settings);
    if (jid)
      return query.get('room') === 'true' ? timelines.openForRoom(jid) : timelines.openForPersonJid(jid);
    return query.get('call') === 'true' ? timelines.openCallsTimeline() : timelines.openMyTimeline();
  };
  const focus = (query: URLSearchParams) => {
    const jid = query.get('jid');
    const open = jid
      ? (timelines.getPersonTimelineForJid(jid) ?? timelines.getRoomTimelineForJid(jid))
      : undefined;
    open?.focus();
    return !!open;
  };
  inject(AppFromUrlOpenerService).registerCustomAppCreator(
    timelineApp.name,
    async (query) => {
      await open(query);
      return ['jid', 'room', 'call', 'settings'];
    },
    focus,
  );
}

function settingsIn(query: URLSearchParams): TimelineSettings | undefined {
  try {
    const settings = JSON.parse(query.get('settings') ?? 'null');
    return settings?.timelineType && settings.filter ? settings : undefined;
  } catch {
    return undefined;
  }
}
