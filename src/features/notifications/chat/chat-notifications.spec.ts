// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  ChatMessage,
  ChatMessageEmbed,
  ChatMessageTodo,
  ChatMessageUpdate,
  ChatRoomInvite,
} from '#api/messages/chat-messages';
import { systemClock as clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import { NotificationListImpl } from '../notification-list';
import { NotificationServiceImpl } from '../notification-service';
import { ChatNotificationServiceImpl } from './chat-notification-service';
import { type ChatNews, followChats } from './follow-chats';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  const notifications = new NotificationServiceImpl(new NotificationListImpl(clock), 1, clock);
  const chat = {
    onMarkRead: new EventDispatcher<{ readonly jid: string; readonly date: number }>(),
    onDeletedChatMessage: new EventDispatcher<never>(),
    declineInvite: vi.fn(async () => {}),
    sendSubscriptionEvent: vi.fn(async () => {}),
  };
  const [enterRoom, markRead] = [vi.fn(), vi.fn()];
  const service = new ChatNotificationServiceImpl({ notifications, chat, enterRoom, markRead, clock });
  const shown = async () => {
    await vi.advanceTimersByTimeAsync(600);
    return notifications.onChanged.value?.map(({ message }) => message?.msg ?? message?.key);
  };
  return { notifications, chat, enterRoom, markRead, service, shown };
}

const from = (name: string) => ({
  timestamp: 100,
  presenceJid: `${name}@phone.example`,
  presenceDisplayName: name,
  groupChat: false,
});
const message = (stableId: string, text: string) => ChatMessage.of({ stableId, text });

it('tells a message, what it was changed to, and nothing once it is read', async () => {
  const { chat, service, shown } = setUp();
  service.publishChatMessage(message('1', 'Hi'), from('jonas'));
  service.publishChatMessageUpdate(ChatMessageUpdate.of({ stableId: '1', plainText: 'Hello' }));
  service.publishChatMessageUpdate(ChatMessageUpdate.of({ stableId: '1' }));
  expect(await shown()).toEqual(['Hello']);
  service.publishChatMessage(message('2', 'Read elsewhere at once'), from('jonas'));
  service.publishChatMessage(message('3', 'From lena'), from('lena'));
  chat.onMarkRead.trigger({ jid: 'Jonas@phone.example', date: 100 });
  expect(await shown()).toEqual(['From lena']);
});

it('still says that a message is a task when its words have changed', async () => {
  const { notifications, service, shown } = setUp();
  const task = ChatMessage.of({ stableId: '4', text: 'Call back', todo: new ChatMessageTodo() });
  service.publishChatMessage(task, from('david'));
  service.publishChatMessageUpdate(ChatMessageUpdate.of({ stableId: '4', plainText: 'Call Lena back' }));
  await shown();
  expect(notifications.onChanged.value?.[0]?.message).toEqual({
    key: 'chatMessage.special.addedTodo',
    args: ['Call Lena back'],
  });
});

it('tells only the last messages of many in a row', async () => {
  const { service, shown } = setUp();
  service.publishChatMessage(message('0', 'From lena'), from('lena'));
  for (const text of ['1', '2', '3', '4', '5']) {
    service.publishChatMessage(message(text, text), from('jonas'));
    await shown();
  }
  expect(await shown()).toEqual(['From lena', '3', '4', '5']);
});

it('names whoever a message mentions, and its files', async () => {
  const { service, shown } = setUp();
  const text = 'Ask @lena@phone.example: https://x.example/?id=1&key=2';
  const mention = ChatMessageEmbed.of({
    chatMessageEmbedType: 'UserMention',
    contentFragment: '@lena@phone.example',
    title: '@Lena',
  });
  const file = ChatMessageEmbed.of({
    contentFragment: 'https://x.example/?id=1&key=2',
    fileName: 'Plan.pdf',
  });
  service.publishChatMessage(message('1', text), from('jonas'));
  service.publishChatMessageUpdate(
    ChatMessageUpdate.of({ stableId: '1', plainText: text, chatMessageEmbeds: [mention, file] }),
  );
  expect(await shown()).toEqual(['Ask @Lena: Plan.pdf']);
});

it('shows the first picture that the server has a copy of, and loads nothing from elsewhere', async () => {
  const { notifications, service, shown } = setUp();
  const picture = (name: string, trustedThumbnailUrl?: string) =>
    ChatMessageEmbed.of({
      url: `https://theirs.example/${name}`,
      thumbUrl: `https://theirs.example/small/${name}`,
      urlMimeType: 'image/png',
      fileName: name,
      trustedThumbnailUrl,
    });
  const chatMessageEmbeds = [picture('a.png'), picture('b.png', 'https://ours.example/b')];
  service.publishChatMessage(ChatMessage.of({ stableId: '1', chatMessageEmbeds }), from('jonas'));
  await shown();
  expect(notifications.onChanged.value?.[0]?.message).toEqual({
    msg: 'a.png, b.png',
    picture: 'https://ours.example/b',
  });
});

it('says that a room has another subject, or none', async () => {
  const { service, shown } = setUp();
  const change = { groupChat: true, subject: 'Umzug' };
  service.publishChatMessage(ChatMessage.of({ ...change, stableId: '1' }), from('jonas'));
  service.publishChatMessage(ChatMessage.of({ ...change, stableId: '2', subject: '' }), from('jonas'));
  expect(await shown()).toEqual(['room.SubjectChanged', 'room.SubjectRemoved']);
});

it('names together who comes at the same time', async () => {
  const { service, shown } = setUp();
  service.publishOnlineNotification('online', from('Jonas'));
  await shown();
  service.publishOnlineNotification('online', from('Berg, Anna'));
  await shown();
  service.publishOnlineNotification('online', from('Lena'));
  expect(await shown()).toEqual(['Jonas · Berg, Anna · Lena']);
  service.publishOnlineNotification('offline', from('Paul'));
  expect(await shown()).toEqual(['Jonas · Berg, Anna · Lena', 'Paul']);
});

it('answers an invitation wherever its button is pressed', async () => {
  const { notifications, chat, enterRoom, markRead, service, shown } = setUp();
  const room = {
    ...from('jonas'),
    roomJid: 'team@rooms.example',
    roomPassword: 'secret',
    inviterOriginalJid: 'jonas@phone.example',
  };
  const press = async (index: number) => {
    service.publishChatRoomInvite({ msg: 'Come' }, room, false);
    await shown();
    notifications.triggerButtonByIndex(notifications.onChanged.value![0]!.id, index);
    return shown();
  };
  expect(await press(0)).toEqual([]);
  expect(enterRoom).toHaveBeenCalledExactlyOnceWith('team@rooms.example', 'secret');
  expect(markRead).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(from('jonas')));
  chat.declineInvite.mockRejectedValueOnce(new Error('offline'));
  expect(await press(1)).toEqual(['timeline.chatRoom.invite.decline.failed']);
  expect(chat.declineInvite).toHaveBeenCalledWith('team@rooms.example', 'jonas@phone.example', '');
});

it('ends an invitation that was answered on another device', async () => {
  const { notifications, service, shown } = setUp();
  const onCopiedChatMessages = new EventDispatcher<Partial<ChatMessage>>();
  const onRoomPresenceChanged = new EventDispatcher<{ jid: string; joined: boolean }>();
  const silent = { on: () => () => {} };
  followChats({
    notifications,
    told: service,
    chat: {
      onCopiedChatMessages,
      onNewChatMessages: silent,
      onChatMessageUpdated: silent,
      incomingInvites: silent,
    },
    rooms: { onRoomPresenceChanged },
    presences: { onPersonPresenceUpdate: silent },
    login: {},
  } as unknown as ChatNews);
  const invite = (name: string) =>
    service.publishChatRoomInvite(
      { msg: name },
      { ...from('jonas'), roomJid: `${name}@rooms.example` },
      false,
    );
  for (const room of ['sales', 'team', 'party']) invite(room);
  await shown();
  onRoomPresenceChanged.trigger({ jid: 'sales@rooms.example', joined: false });
  onRoomPresenceChanged.trigger({ jid: 'team@rooms.example', joined: true });
  const decline = ChatRoomInvite.of({ inviteType: 'Decline', chatRoomJid: 'party@rooms.example' });
  onCopiedChatMessages.trigger({ chatRoomInvite: decline });
  expect(await shown()).toEqual(['sales']);
});

it('tells of a message that mentions the user only since it was changed, where they want to hear no others', async () => {
  const { notifications, service, shown } = setUp();
  const onNewChatMessages = new EventDispatcher<{ unread: boolean; message: ChatMessage }>();
  const onChatMessageUpdated = new EventDispatcher<ChatMessageUpdate>();
  const silent = { on: () => () => {} };
  const wishes = new Map([['team@rooms.example', { notificationStyle: 'Mentions' }]]);
  followChats({
    notifications,
    told: service,
    chat: {
      onCopiedChatMessages: silent,
      onNewChatMessages,
      onChatMessageUpdated,
      incomingInvites: silent,
      onChatRoomUserConfig: { value: wishes },
    },
    rooms: { onRoomPresenceChanged: silent, getChatRoomPresenceCached: () => undefined },
    presences: { onPersonPresenceUpdate: silent, getPersonPresenceCached: () => undefined },
    login: { user: { value: { userChatId: 'anna@phone.example' } } },
  } as unknown as ChatNews);
  const said = { groupChat: true, sourceJid: 'team@rooms.example/Jonas', date: 100 };
  onNewChatMessages.trigger({ unread: true, message: Object.assign(message('1', 'Wer kommt?'), said) });
  const edit = (plainText: string) =>
    onChatMessageUpdated.trigger(ChatMessageUpdate.of({ stableId: '1', plainText }));
  edit('Wer kommt mit?');
  expect(await shown()).toEqual([]);
  edit('Wer kommt mit? @anna@phone.example');
  edit('Wer kommt mit, @anna@phone.example?');
  expect(await shown()).toEqual(['Wer kommt mit, @anna@phone.example?']);
});
