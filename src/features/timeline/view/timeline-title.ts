import { computed, effect, inject, type Signal } from '@angular/core';
import { injectNamesById, type Reference } from '#features/calls/shared/names-by-id';
import { type ChatRoomPresence, RoomService } from '#features/chat/contract/rooms';
import { PresenceService } from '#features/people/contract/presence';
import { EqualityHelper } from '#foundation/contract/equality';
import { JidHelper } from '#foundation/contract/jids';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { AppRef, type TitleInfo } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import type { TimelineSettings } from '../contract/open';
import { QUICK_FILTER_CALLS, QUICK_FILTER_CHAT, type TimelineQuickFilter } from '../filter/quick-filter';
import { endWithConference } from './conference-end';
import type { TimelineModel } from './timeline-model';

export interface TimelinePartner {
  /** The name of the person or room. */
  readonly name: Signal<string | undefined>;
  readonly personId: Signal<number | undefined>;
  readonly room: Signal<ChatRoomPresence | undefined>;
}

/** Follows whom the timeline is about, and names the app after them. */
export function nameTimeline(model: TimelineModel): TimelinePartner {
  const isOver = endWithConference();
  const app = inject(AppRef);
  const people = inject(PresenceService, { optional: true });
  const rooms = inject(RoomService, { optional: true });

  // More history does not make another partner.
  const jid = computed(() => model.filter().jid);
  const personId = computed(() => model.filter().personId);
  const person = latestOf(() =>
    model.type() === 'OneOnOne' ? people?.observePersonPresence(jid(), personId(), 0) : undefined,
  );
  const room = latestOf(() =>
    model.type() === 'Room' ? rooms?.observeChatRoomPresence(0, jid() ?? '') : undefined,
  );
  const name = computed(() =>
    model.type() === 'Room'
      ? room()?.name || model.settings().deletedRoom || JidHelper.getAccount(jid())
      : person()?.displayName || undefined,
  );

  const subject = computed(() => subjectOf(model.settings(), model.filter()), {
    equal: EqualityHelper.equals,
  });
  const nameOf = injectNamesById(() => (subject() ? [subject()!] : []));

  const title = computed((): TitleInfo => {
    const filter = model.filter();
    switch (model.type()) {
      case 'Own': {
        // The list of calls is another tab, with another order.
        if (filter.showsOnly(QUICK_FILTER_CALLS))
          return { key: 'timeline.own.onlyCalls', iconCssClass: 'icon-clock' };
        if (filter.showsOnly(QUICK_FILTER_CHAT))
          return { key: 'timeline.own.chat', iconCssClass: 'icon-chat' };
        return { key: 'timeline.own', iconCssClass: 'icon-clock' };
      }
      case 'OneOnOne':
        return { ...named('timeline.person', name()), iconCssClass: 'icon-person', jid: person()?.jid };
      case 'Room':
        return {
          ...named(isOver() ? 'timeline.room.over' : 'timeline.room', name()),
          iconCssClass: 'icon-room',
        };
      default: {
        if (filter.own) return { key: 'timeline.own.calls', iconCssClass: 'icon-phone' };
        const about = subject();
        const args = about ? nameOf(about) : calledNumber(filter);
        if (args && about?.type === 'Device')
          return { key: 'timeline.calls.device', args, iconCssClass: 'icon-voicemail' };
        return { key: args ? 'timeline.calls.of' : 'timeline.calls', args, iconCssClass: 'icon-phone' };
      }
    }
  });
  effect(() => {
    const { key, args, iconCssClass, jid } = title();
    app.setTitle(key, args, iconCssClass, jid);
  });
  return { name, personId: computed(() => person()?.personId || personId()), room };
}

/** The one voice mail, customer or line that the calls are about. */
function subjectOf(
  { timelineType, titleDeviceId }: TimelineSettings,
  { own, callsFilter }: TimelineQuickFilter,
): Reference | undefined {
  const { resolvedContactIds = [], routeIds = [] } = callsFilter ?? {};
  if (timelineType !== 'Calls' || own) return undefined;
  if (titleDeviceId) return { type: 'Device', id: titleDeviceId };
  if (resolvedContactIds.length === 1) return { type: 'Contact', id: resolvedContactIds[0] };
  return routeIds.length === 1 ? { type: 'Route', id: routeIds[0] } : undefined;
}

/** The calls of a number are found by a search for it. */
const calledNumber = ({ searchTerm }: TimelineQuickFilter) =>
  PhonenumberHelper.isValidPhoneNumber(searchTerm, { alphanumeric: false }) ? searchTerm : undefined;

const named = (key: string, name: string | undefined): TitleInfo =>
  name ? { key, args: name } : { key: 'timeline.generic' };
