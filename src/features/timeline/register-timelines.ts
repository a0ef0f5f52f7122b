import { inject } from '@angular/core';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { assignCallbackApp } from './callback/assign-callback-app';
import { callErrorReportApp, callHistoryApp, sendFaxApp, tasksApp } from './contract/apps';
import { TimelineOpenService, type TimelineSettings, timelineApp } from './contract/open';
import { filterMenuApp } from './menu/filter-menu';

/** Makes timelines known to the window, also those that links lead to. */
export function registerTimelines(): void {
  inject(TypeRegistryService).addAppType(
    timelineApp,
    callHistoryApp,
    filterMenuApp,
    assignCallbackApp,
    callErrorReportApp,
    tasksApp,
    sendFaxApp,
  );
  const timelines = inject(TimelineOpenService);

  inject(AppFromUrlOpenerService).registerCustomAppCreator(
    timelineApp.name,
    async (query) => {
      await openLinkedTimeline(timelines, query);
      return ['jid', 'room', 'call', 'routeId', 'settings'];
    },
    async (query) => !!(await openLinkedTimeline(timelines.amongOpen, query)),
  );
}

/** Of a person or room, or calls: those of a line, those that somebody has looked for, or all. */
export function openLinkedTimeline(timelines: TimelineOpenService, query: URLSearchParams) {
  const isSet = (name: string) => !['false', '0', null].includes(query.get(name));
  const jid = query.get('jid');
  if (jid) return isSet('room') ? timelines.openForRoom(jid) : timelines.openForPersonJid(jid);
  if (!isSet('call')) return timelines.openMyTimeline();
  const routeId = Number.parseInt(query.get('routeId') ?? '', 10);
  if (routeId > 0) return timelines.openCallsForRouteId(routeId);
  const settings = settingsIn(query);
  return settings ? timelines.openTimelineWithSettings(settings) : timelines.openCallsTimeline();
}

function settingsIn(query: URLSearchParams): TimelineSettings | undefined {
  try {
    // A link says where to go, never what to write there.
    const { draft: _, ...settings } = JSON.parse(query.get('settings') ?? '{}');
    return settings.timelineType && settings.filter ? settings : undefined;
  } catch {
    return undefined;
  }
}
