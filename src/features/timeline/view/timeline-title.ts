import { computed, effect, inject, type Signal } from '@angular/core';
import { injectNamesById } from '#features/calls/shared/names-by-id';
import { type ChatRoomPresence, RoomService } from '#features/chat/contract/rooms';
import { PresenceService } from '#features/people/contract/presence';
import { EqualityHelper } from '#foundation/contract/equality';
import { JidHelper } from '#foundation/contract/jids';
import { AppRef, type TitleInfo } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { QUICK_FILTER_CALLS, QUICK_FILTER_CHAT } from '../filter/quick-filter';
import { subjectOfCalls, titleOfCalls } from './calls-title';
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

  const subject = computed(() => subjectOfCalls(model.settings(), model.filter()), {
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
          jid: jid(),
        };
      default: {
        const about = subject();
        return titleOfCalls(filter, about && { type: about.type, name: nameOf(about) });
      }
    }
  });
  effect(() => {
    const { key, args, iconCssClass, jid } = title();
    app.setTitle(key, args, iconCssClass, jid);
  });
  // The number that the lists of people and rooms show, for as long as nobody sees the messages themselves.
  const unread = computed(() => room()?.numberOfNotifications ?? person()?.numberOfUnreadMessages);
  effect(() => app.setAppNotificationInfo(false, app.layoutInfo().visible ? undefined : unread()));
  return { name, personId: computed(() => person()?.personId || personId()), room };
}

const named = (key: string, name: string | undefined): TitleInfo =>
  name ? { key, args: name } : { key: 'timeline.generic' };
