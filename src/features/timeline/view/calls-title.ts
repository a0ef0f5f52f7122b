import type { Reference } from '#features/calls/shared/names-by-id';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { TitleInfo } from '#ui/frame/contract/layout';
import type { TimelineSettings } from '../contract/open';
import type { TimelineQuickFilter } from '../filter/quick-filter';

/** The one voice mail, customer or line that a list of calls is about. */
export function subjectOfCalls(
  { timelineType, titleDeviceId }: TimelineSettings,
  { own, callsFilter }: TimelineQuickFilter,
): Reference | undefined {
  const { resolvedContactIds = [], routeIds = [] } = callsFilter ?? {};
  if (timelineType !== 'Calls' || own) return undefined;
  if (titleDeviceId) return { type: 'Device', id: titleDeviceId };
  if (resolvedContactIds.length === 1) return { type: 'Contact', id: resolvedContactIds[0] };
  return routeIds.length === 1 ? { type: 'Route', id: routeIds[0] } : undefined;
}

/** Tells the lists of several customers from each other; the calls of a number are found by a search for it. */
export function titleOfCalls(
  { own, callsFilter, searchTerm }: TimelineQuickFilter,
  about?: { readonly type: Reference['type']; readonly name: string },
): TitleInfo {
  if (own) return { key: 'timeline.own.calls', iconCssClass: 'icon-phone' };
  if (about?.name && about.type === 'Device')
    return { key: 'timeline.calls.device', args: about.name, iconCssClass: 'icon-voicemail' };
  const isNumber = PhonenumberHelper.isPlainNumber(searchTerm);
  const args = about?.name || (isNumber ? searchTerm : undefined);
  if (args) return { key: 'timeline.calls.of', args, iconCssClass: 'icon-phone' };
  return callsFilter?.voipCallStatus === 'VoiceBox'
    ? { key: 'timeline.calls.voiceMessages', iconCssClass: 'icon-voicemail' }
    : { key: 'timeline.calls', iconCssClass: 'icon-phone' };
}
