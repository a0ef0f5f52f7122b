import { expect, it } from 'vitest';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { callsTimelineSettings, filterOf, ownTimelineSettings } from '../service/timeline-settings';
import { subjectOfCalls, titleOfCalls } from './calls-title';

const calls = (conditions: CallConditions = {}, searchTerm?: string) =>
  callsTimelineSettings(new TimelineFilter(conditions), searchTerm);

it.each([
  ['everybody', calls(), 'timeline.calls'],
  ['a customer', calls({ resolvedContactIds: [7] }), 'timeline.calls.of Contact 7'],
  ['a line', calls({ routeIds: [601] }), 'timeline.calls.of Route 601'],
  ['several lines', calls({ routeIds: [601, 602] }), 'timeline.calls'],
  ['a number', calls({}, '+49 30 901820-77'), 'timeline.calls.of +49 30 901820-77'],
  ['whoever is searched for', calls({}, 'Müller'), 'timeline.calls'],
  ['a voice mail', { ...calls(), titleDeviceId: 3 }, 'timeline.calls.device Device 3'],
  ['all voice mails', calls({ voipCallStatus: 'VoiceBox' }), 'timeline.calls.voiceMessages'],
  ['the user', ownTimelineSettings('Calls', true), 'timeline.own.calls'],
])('names the calls of %s', (_, settings, expected) => {
  const filter = filterOf(settings);
  const about = subjectOfCalls(settings, filter);
  const named = about && { type: about.type, name: `${about.type} ${about.id}` };
  const { key, args } = titleOfCalls(filter, named);
  expect([key, args].filter(Boolean).join(' ')).toBe(expected);
});
