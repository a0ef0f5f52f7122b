import { expect, it, vi } from 'vitest';
import type { TimelineOpenService } from './contract/open';
import { openLinkedTimeline } from './register-timelines';

const settings = { timelineType: 'Calls', filter: {} };

it.each([
  ['', 'openMyTimeline'],
  ['jid=anna@a.example&call=1', 'openForPersonJid', 'anna@a.example'],
  ['jid=team@a.example&room=1', 'openForRoom', 'team@a.example'],
  ['call=1', 'openCallsTimeline'],
  ['call=true&routeId=7', 'openCallsForRouteId', 7],
  [`call=true&routeId=0&settings=${JSON.stringify(settings)}`, 'openTimelineWithSettings', settings],
  [
    `call=true&settings=${JSON.stringify({ ...settings, draft: { editorInnerHTML: '<p>Ich kündige</p>' } })}`,
    'openTimelineWithSettings',
    settings,
  ],
  ['call=true&settings={', 'openCallsTimeline'],
  ['call=true&settings=null', 'openCallsTimeline'],
])('a link with "%s" leads to %s', (query, expected, ...args) => {
  const called = vi.fn();
  const timelines = new Proxy({} as TimelineOpenService, {
    get:
      (_, name) =>
      (...given: unknown[]) =>
        called(name, ...given),
  });
  openLinkedTimeline(timelines, new URLSearchParams(query));
  expect(called.mock.calls).toEqual([[expected, ...args]]);
});
