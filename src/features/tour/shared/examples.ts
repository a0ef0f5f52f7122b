import { computed, inject, type Signal } from '@angular/core';
import { CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import { ChatMessage } from '#api/messages/chat-messages';
import { ChatRoomInfo } from '#api/messages/chat-rooms';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { ContactListItem, PresenceUpdate } from '#api/messages/presence';
import { type Call, createCall, createParty, noActions } from '#features/calls/contract/call-model';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import { PersonPresence, PresenceStatusMapper } from '#features/people/contract/presence';
import { TranslateService } from '#foundation/contract/texts';
import type { AppNotification } from '#ui/frame/contract/notification';
import { RightsService } from '#ui/frame/contract/rights';
import { TourService } from '../contract/tour';

type Translate = (key: string) => string;

const number = '+49 123456789';
const exampleCallId = 'tour-notification-call-id';

/** What a screen shows to the steps of this subject, so that there is something to speak of; otherwise nothing. */
export function exampleFor<T>(subject: string, create: (translate: Translate) => T): Signal<T | undefined> {
  const tour = inject(TourService, { optional: true });
  const texts = inject(TranslateService);
  const isWanted = computed(() => !!tour?.step()?.startsWith(subject));
  return computed(() => (isWanted() ? create((key) => texts.getTranslation(key)) : undefined));
}

export function examplePerson(translate: Translate): PersonPresence {
  const status = PresenceStatusMapper.presenceStatus('Away', translate('tour.person.statusMessage'));
  const contact = ContactListItem.of({ name: translate('tour.person.name') });
  const phone = PersonPhoneStatusUpdate.of({ online: true });
  return new PersonPresence(undefined, undefined, contact, PresenceUpdate.of({ status }), 0, phone);
}

export const exampleRoom = (translate: Translate): ChatRoomPresence => ({
  jid: '',
  name: translate('tour.rooms.name'),
  description: translate('tour.rooms.subject'),
  chatRoomInfo: ChatRoomInfo.of({}),
  joined: true,
  sendMessageAccess: true,
  onlineUsersCount: 0,
  voiceConferenceParticipantsCount: 0,
  numberOfNotifications: 0,
});

/** Rings until the tour goes on, and can only be answered. */
const exampleCall = (translate: Translate): Call =>
  createCall({
    callId: exampleCallId,
    status: 'Connecting',
    callActionInfo: { ...noActions, canAccept: true },
    personalCallDirection: 'Target',
    caller: createParty({
      caller: true,
      displayName: translate('tour.person.name'),
      externalNumber: number,
    }),
    callee: createParty({ me: true }),
    silenced: false,
    calls: [],
    onThisDevice: true,
    serverTimeDelta: 0,
    closeTime: 0,
    startClientTime: Date.now(),
    openClientTime: 0,
  });

const exampleMessage = (translate: Translate): AppNotification => ({
  id: 'tourDummy',
  notificationType: 'ChatMessage',
  createdMs: Date.now(),
  message: { key: 'tour.chatMessage' },
  subMessages: [],
  buttons: [],
  chatInfo: {
    timestamp: Date.now(),
    presenceDisplayName: translate('tour.person.name'),
    groupChat: false,
    isReaction: false,
  },
});

/** A call and, for whoever may chat, a message. */
export function exampleEvents() {
  const rights = inject(RightsService, { optional: true });
  return exampleFor('general.events', (translate) => ({
    call: exampleCall(translate),
    notifications: rights?.hasRight('XmppSend') ? [exampleMessage(translate)] : [],
  }));
}

const minute = 60_000;

/** Two messages of an hour ago, and a short call just now. */
export function exampleConversation(translate: Translate, now = Date.now()) {
  const displayName = translate('tour.person.name');
  const messages = ['tour.dummy.chat1', 'tour.dummy.chat2'].map((key, index) =>
    ChatMessage.of({
      stableId: `tour${index}`,
      date: now - 67 * minute,
      text: translate(key),
      sourceJid: displayName,
    }),
  );
  const call = HistoryCall.of({
    id: 100_002,
    startTime: now,
    openTime: now,
    endTime: now + 12_000,
    incoming: true,
    sourceParticipant: CallParticipant.of({ displayName, externalNumber: number, external: true }),
  });
  return { displayName, messages, call };
}
