import { computed, effect, inject, type Signal } from '@angular/core';
import { type ChatRoomPresence, RoomService } from '#features/chat/contract/rooms';
import { PresenceService } from '#features/people/contract/presence';
import { JidHelper } from '#foundation/contract/jids';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef, type TitleInfo } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { QUICK_FILTER_CALLS, QUICK_FILTER_CHAT } from '../filter/quick-filter';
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
  const displays = inject(EntityDisplayService, { optional: true });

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
      ? room()?.name || JidHelper.getAccount(jid())
      : person()?.displayName || undefined,
  );

  const title = computed((): TitleInfo => {
    const filter = model.filter();
    const { titleDeviceId } = model.settings();
    switch (model.type()) {
      case 'Own': {
        if (filter.showsOnly(QUICK_FILTER_CALLS))
          return { key: 'timeline.own.calls', iconCssClass: 'icon-phone' };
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
        const device = titleDeviceId && displays?.get('Device', titleDeviceId)?.fullDisplay;
        if (device) return { key: 'timeline.calls.device', args: device, iconCssClass: 'icon-voicemail' };
        return { key: filter.own ? 'timeline.own.calls' : 'timeline.calls', iconCssClass: 'icon-phone' };
      }
    }
  });
  effect(() => {
    const { key, args, iconCssClass, jid } = title();
    app.setTitle(key, args, iconCssClass, jid);
  });
  return { name, personId: computed(() => person()?.personId || personId()), room };
}

const named = (key: string, name: string | undefined): TitleInfo =>
  name ? { key, args: name } : { key: 'timeline.generic' };
