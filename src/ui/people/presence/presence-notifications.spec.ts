import { expect, it, vi } from 'vitest';
import { ChatMessage, ChatRoomInvite } from '../../../api/messages/chat-messages';
import { ContactListItem, PresenceUpdate } from '../../../api/messages/presence';
import { DataEventDispatcher, EventDispatcher } from '../../../foundation/contract/events';
import type { NewChatMessage } from '../../chat/contract/chat';
import { type ChatStatus, PersonPresence, PresenceStatusMapper } from '../contract/presence';
import { type NotificationSources, PresenceNotifications } from './presence-notifications';

function setUp() {
  const messages = new EventDispatcher<NewChatMessage>();
  const persons = new EventDispatcher<readonly PersonPresence[]>();
  const told = {
    publishChatMessage: vi.fn(),
    publishChatRoomInvite: vi.fn(),
    publishChatBuddyInvitation: vi.fn(),
    publishOnlineNotification: vi.fn(),
  };
  const removeMatches = vi.fn();
  new PresenceNotifications({
    chat: { onNewChatMessages: messages },
    presence: { onPersonPresenceUpdate: persons, getPersonPresenceCached: () => undefined },
    rooms: { getChatRoomPresenceCached: () => ({ name: 'Nordlicht' }) },
    login: { user: new DataEventDispatcher({ userChatId: 'lena@orvane.example' }) },
    told,
    notifications: { removeMatches },
    now: () => 7,
  } as unknown as NotificationSources);
  return { messages, persons, told, removeMatches };
}

const person = (name: string, status: ChatStatus, contact?: Partial<ContactListItem>) => {
  const jid = `${name}@orvane.example`;
  const presence = PresenceUpdate.of({
    chatId: jid,
    name,
    status: PresenceStatusMapper.presenceStatus(status),
  });
  return new PersonPresence(jid, 1, contact && ContactListItem.of({ jid, ...contact }), presence);
};

it.each<[ChatStatus, ChatStatus, string | undefined]>([
  ['Offline', 'Online', 'online'],
  ['Online', 'Dnd', 'away'],
  ['Away', 'Offline', 'offline'],
  ['Away', 'Dnd', undefined],
])('who goes from %s to %s is told as %s', (before, after, transition) => {
  const { persons, told } = setUp();
  for (const status of [before, after]) persons.trigger([person('anna', status), person('lena', status)]);
  expect(
    told.publishOnlineNotification.mock.calls.map(([what, { presenceJid }]) => [what, presenceJid]),
  ).toEqual(transition ? [[transition, 'anna@orvane.example']] : []);
});

it('a contact request is told until it was answered', () => {
  const { persons, told, removeMatches } = setUp();
  for (let i = 0; i < 2; i++) persons.trigger([person('anna', 'Online', { pendingIn: true })]);
  expect(told.publishChatBuddyInvitation).toHaveBeenCalledOnce();
  persons.trigger([person('anna', 'Online', {})]);
  const [matches] = removeMatches.mock.calls[0]!;
  const chatInfo = { presenceJid: 'Anna@orvane.example' };
  expect(matches({ notificationType: 'ChatBuddyInvitation', chatInfo })).toBe(true);
  expect(matches({ notificationType: 'ChatMessage', chatInfo })).toBe(false);
});

it('messages are told while they are unread, with their room and who wrote them there', () => {
  const { messages, told } = setUp();
  const message = ChatMessage.of({ sourceJid: 'nord@rooms.example/Anna', groupChat: true, text: 'Hallo' });
  messages.trigger({ unread: false, message });
  messages.trigger({ unread: true, message });
  expect(told.publishChatMessage).toHaveBeenCalledExactlyOnceWith(
    message,
    expect.objectContaining({ roomJid: 'nord@rooms.example', roomName: 'Nordlicht', displayName: 'Anna' }),
  );
  const chatRoomInvite = ChatRoomInvite.of({ inviteType: 'Decline', chatRoomJid: 'nord@rooms.example' });
  messages.trigger({
    unread: true,
    message: ChatMessage.of({ sourceJid: 'anna@orvane.example', chatRoomInvite }),
  });
  expect(told.publishChatRoomInvite).toHaveBeenCalledExactlyOnceWith(
    { key: 'timeline.chatRoom.invite.canceled', args: ['Nordlicht'] },
    expect.objectContaining({ roomJid: 'nord@rooms.example' }),
    true,
  );
});
