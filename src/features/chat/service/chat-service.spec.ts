import { firstValueFrom, repeat, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import {
  CarbonCopyChatMessage,
  ChatErrorNotification,
  ChatMessage,
  ChatMessageDeleted,
  ChatMessageMarkRead,
  ChatMessageMarkReadDone,
  ChatMessageReaction,
  ChatMessageUpdate,
  ChatMessageVote,
  ChatRoomInvite,
} from '#api/messages/chat-messages';
import { ChatRoomInfo, ChatRoomListUpdate, ChatSubscribeResponse } from '#api/messages/chat-rooms';
import {
  ChatDeleteMessageContent,
  ChatRequestHistoryContent,
  ChatRequestHistoryResponseContent,
  ChatRequestRecentsResponseContent,
  ChatRequestVcardQueryContent,
  ChatSendMarkRead,
  ChatSendMessageQueryContent,
  ChatSendMissedCounters,
  type ChatSendQueryContent,
} from '#api/messages/chat-sending';
import type { Content, Query } from '#api/messages/envelope';
import { PersonPhoneStatusList } from '#api/messages/phone-status';
import {
  ContactList,
  ContactListItem,
  PresencePresenceStatus,
  PresenceUpdateList,
  RoomMemberPresenceUpdate,
  VcardList,
  VcardPerson,
} from '#api/messages/presence';
import { SimulatedClock } from '#api/transport/testing';
import { LocalCacheService } from '#features/people/shared/local-cache-service';
import { DataEventDispatcher } from '#foundation/contract/events';
import { LocalBrowserStorage } from '#foundation/storage/browser-storage';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import { createChat } from './chat-service';

const me = 'anna@x.example';
const jonas = 'jonas@x.example';
const nord = 'nord@rooms.x.example';

let lastId = 0;
const message = (fields: Partial<ChatMessage>) =>
  ChatMessage.of({
    stableId: `m${++lastId}`,
    date: 100 + lastId,
    sourceJid: jonas,
    targetJid: me,
    text: 'Hallo',
    ...fields,
  });

type Answer = (content: ChatSendQueryContent) => Content[] | Promise<Content[]>;

function setUp({
  attended = true,
  answer = (() => []) as Answer,
  cache = undefined as LocalCacheService | undefined,
  mayWrite = true,
} = {}) {
  const clock = new SimulatedClock();
  let pushed = new Subject<{ content: Content; last: boolean }>();
  const sent: ChatSendQueryContent[] = [];
  const watched = new DataEventDispatcher(attended);
  let isLoggedIn = false;
  const chat = createChat({
    clock,
    api: {
      simplePromiseAggregate: (async (_check: unknown, query: Query) => {
        const content = query.content as ChatSendQueryContent;
        sent.push(content);
        return answer(content);
      }) as never,
      simpleObserve: (() => (pushed = new Subject())) as never,
      permanentSubscription: (source) => source().pipe(repeat()),
    },
    login: { user: new DataEventDispatcher({ userChatId: me }) },
    rights: { hasRight: () => isLoggedIn && mayWrite },
    texts: { getTranslation: (key, args) => `${key} ${(args as string[]).join('|')}` },
    notifications: { publishError: () => undefined },
    attended: watched,
    cache,
  });
  const push = (...contents: Content[]) => {
    for (const content of contents) pushed.next({ content, last: false });
  };
  const login = () => {
    isLoggedIn = true;
    push(ChatSubscribeResponse.of({ loginId: 'session' }));
  };
  const endSession = () => pushed.complete();
  const positions = (markReadSinceDate = 0) => push(ChatMessageMarkReadDone.of({ markReadSinceDate }));
  const sentOf = <T extends ChatSendQueryContent>(type: new () => T) =>
    sent.filter((content) => content instanceof type) as T[];
  return { chat, clock, push, login, endSession, positions, sentOf, watched };
}

it('counts as unread what came after the last reading, each message once', async () => {
  const { chat, push, login, positions } = setUp();
  login();
  const [old, fresh] = [message({ date: 50 }), message({ date: 90 })];
  push(old, fresh, ChatMessageMarkRead.of({ jid: jonas, date: 60 }));
  expect(chat.onGlobalUnreadMessageCount.value).toBe(0);
  positions();
  push(fresh, message({ groupChat: true, sourceJid: `${nord}/Jonas`, targetJid: nord }));
  expect(chat.onGlobalUnreadMessageCount.value).toBe(2);
  expect(chat.onGlobalDirectUnreadMessageCount.value).toBe(1);
  push(ChatMessageDeleted.of({ stableId: fresh.stableId }));
  expect(await chat.getNumberOfUnreadMessages(jonas)).toBe(0);
});

it('tells the unread messages by their date, whichever came first', async () => {
  const { chat, push, login, positions } = setUp();
  login();
  positions();
  push(...[90, 50, 70].map((date) => message({ date })));
  const unread = await firstValueFrom(chat.unreadChatMessages(jonas));
  expect(unread.map(({ date }) => date)).toEqual([50, 70, 90]);
});

it('finds all that is unread in a room whose last message is empty, also after a refusal', async () => {
  let refuses = true;
  const inRoom = (fields: Partial<ChatMessage>) =>
    CarbonCopyChatMessage.of({
      ...message({ groupChat: true, sourceJid: `${nord}/Jonas`, targetJid: nord, ...fields }),
    });
  const unread = [inRoom({}), inRoom({}), inRoom({ text: undefined })];
  const { chat, clock, push, login, positions, sentOf } = setUp({
    answer: (content) => {
      if (!(content instanceof ChatRequestHistoryContent)) return [];
      if (refuses) throw new Error('NOT_NOW');
      return [ChatRequestHistoryResponseContent.of({ messages: unread })];
    },
  });
  login();
  push(ChatRequestRecentsResponseContent.of({ roomMessages: unread.slice(-1), last: true }));
  positions();
  await clock.pass(10_000);
  expect([...chat.onRecentMessages.value!.room.keys()]).toEqual([nord]);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(0);
  refuses = false;
  await clock.pass(20_000);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(2);
  // The newest ones, however slow the clock of this device is.
  const wanted = sentOf(ChatRequestHistoryContent).at(-1)?.requestHistoryDate;
  expect(Number(wanted) - clock.now()).toBeGreaterThan(30 * 24 * 3600_000);
});

it('counts what is new in each conversation, however busy another one was', async () => {
  const lena = 'lena@x.example';
  const from = (sourceJid: string) => CarbonCopyChatMessage.of({ ...message({ sourceJid }) });
  const busy = Array.from({ length: 60 }, () => from(jonas));
  const quiet = [from(lena), from(lena)];
  const { chat, push, login, positions } = setUp({
    answer: (content) => {
      if (!(content instanceof ChatRequestHistoryContent)) return [];
      const { requestJids = [], requestHistoryEndCount: count } = content;
      const wanted = [...quiet, ...busy].filter(({ sourceJid }) => requestJids.includes(sourceJid ?? ''));
      const haveMore = wanted.length > count;
      return [ChatRequestHistoryResponseContent.of({ haveMore, messages: wanted.slice(-count) })];
    },
  });
  login();
  push(ChatRequestRecentsResponseContent.of({ receivedMessages: [busy[59]!, quiet[1]!], last: true }));
  positions();
  await expect.poll(() => chat.getNumberOfUnreadMessages(lena)).toBe(2);
  expect(await chat.getNumberOfUnreadMessages(jonas)).toBe(60);
});

it('does not keep the user waiting for a report of each new message', async () => {
  const { chat, push, login, positions, sentOf } = setUp();
  login();
  positions();
  push(...Array.from({ length: 300 }, () => message({})));
  await chat.sendMessage({ groupChat: false, receiverUri: jonas, text: 'Ich lese mich ein' });
  const reports = sentOf(ChatSendMissedCounters);
  expect(reports.length).toBeLessThan(4);
  expect(reports.at(-1)?.missedCounters?.missedChatCount).toBe(300);
});

it('holds up no message to tell that somebody was writing a moment ago', async () => {
  const { chat, login, sentOf } = setUp();
  login();
  for (const state of ['Active', 'None', 'Active', 'None'] as const)
    void chat.sendTypingIndication(false, jonas, state);
  await chat.sendMessage({ groupChat: false, receiverUri: jonas, text: 'Hallo' });
  const told = sentOf(ChatSendMessageQueryContent).map(
    ({ text, typingIndication }) => text ?? typingIndication,
  );
  expect(told.slice(-2)).toEqual(['None', 'Hallo']);
  expect(told.length).toBeLessThan(4);
});

it('reads nothing while nobody looks, and what was there when the user answered', async () => {
  const { chat, clock, push, login, positions, sentOf, watched } = setUp({ attended: false });
  login();
  positions();
  const received = message({});
  push(received);
  chat.markRead(received);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(1);
  watched.trigger(true);
  await clock.pass(10);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(0);
  expect(sentOf(ChatSendMarkRead)).toMatchObject([{ jid: jonas, stableId: received.stableId }]);

  push(message({}));
  chat.markAnswered('Jonas@x.example');
  expect(chat.onGlobalUnreadMessageCount.value).toBe(0);
  // What comes while the answer is on its way, or is answered on another device, was not seen here.
  push(
    message({}),
    CarbonCopyChatMessage.of({ ...message({ sourceJid: me, targetJid: jonas }), sent: true }),
  );
  await clock.pass(10);
  expect([chat.onGlobalUnreadMessageCount.value, sentOf(ChatSendMarkRead).length]).toEqual([1, 2]);
});

it('reads what a notification shows, and nothing older that it does not', async () => {
  const cache = openCache();
  const { chat, clock, push, login, positions, sentOf } = setUp({ cache });
  login();
  positions();
  const [missed, shown, news] = [1, 2, 3].map((minutes) => message({ date: clock.now() + minutes * 60_000 }));
  push(missed!, shown!);
  chat.markShown([shown!]);
  push(shown!, news!);
  await clock.pass(10);
  expect([chat.onGlobalUnreadMessageCount.value, sentOf(ChatSendMarkRead)]).toEqual([2, []]);
  const afterRestart = setUp({ cache });
  afterRestart.login();
  afterRestart.positions();
  afterRestart.push(missed!, shown!, news!);
  expect(afterRestart.chat.onGlobalUnreadMessageCount.value).toBe(2);
  chat.markRead(missed!);
  await clock.pass(10);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(1);
  expect(sentOf(ChatSendMarkRead)).toMatchObject([{ stableId: shown!.stableId }]);
});

it('tells the server after a restart what it had not learned to be read', async () => {
  const cache = openCache();
  const start = async () => {
    const { chat, clock, push, login, positions, sentOf } = setUp({ cache });
    login();
    positions();
    await clock.pass(10);
    return { chat, push, told: sentOf(ChatSendMarkRead).map(({ stableId }) => stableId) };
  };
  const read = message({});
  const before = await start();
  before.push(read);
  before.chat.markRead(read);
  const after = await start();
  expect(after.told).toEqual([read.stableId]);
  after.push(ChatMessageMarkRead.of({ jid: jonas, date: read.date, sequenceNumber: 3 }));
  expect((await start()).told).toEqual([]);
});

it('keeps the newest message of a conversation, whatever a history brings later', async () => {
  const news = message({ text: 'neu' });
  const old = CarbonCopyChatMessage.of({ ...message({ text: 'alt', date: 1 }) });
  const { chat, push, login, positions } = setUp({
    answer: (content) =>
      content instanceof ChatRequestHistoryContent
        ? [
            ChatRequestHistoryResponseContent.of({ haveMore: true, messages: [old] }),
            new ChatRequestHistoryResponseContent(),
          ]
        : [],
  });
  login();
  positions();
  push(news);
  const history = await chat.requestHistory({ jids: [jonas], groupChat: false, startCount: 0, endCount: 50 });
  expect(history).toMatchObject({ haveMore: false, messages: [{ text: 'alt' }] });
  expect(chat.onRecentMessages.value?.receivedByJid.get(jonas)?.text).toBe('neu');
});

it('sends in the session what was written before it', async () => {
  const { chat, login, sentOf } = setUp();
  const done = chat.sendMessage({ groupChat: false, receiverUri: jonas, text: 'Hallo' });
  login();
  await done;
  expect(sentOf(ChatSendMessageQueryContent)).toMatchObject([{ text: 'Hallo' }]);
});

it('says so when the right to write was taken before a message could go', async () => {
  const { chat, clock, login, sentOf } = setUp({ mayWrite: false });
  const refused = expect(
    chat.sendMessage({ groupChat: false, receiverUri: jonas, text: 'Hallo' }),
  ).rejects.toThrow();
  login();
  await clock.pass(1000);
  await refused;
  expect(sentOf(ChatSendMessageQueryContent)).toEqual([]);
});

it('sends a message once when only its answer was lost', async () => {
  let attempts = 0;
  const aheadMsecs = 3600_000;
  const arrived = CarbonCopyChatMessage.of({ senderId: 'own-1', text: 'Hallo' });
  const later = ChatRequestHistoryResponseContent.of({
    haveMore: true,
    messages: [CarbonCopyChatMessage.of({ text: 'Noch da?' })],
  });
  const { chat, clock, push, login, sentOf } = setUp({
    answer: (content) => {
      if (content instanceof ChatRequestHistoryContent) {
        if (Number(content.afterDate) > clock.now() - aheadMsecs) return [];
        const isOlder = content.requestHistoryStartCount > 0;
        return [isOlder ? ChatRequestHistoryResponseContent.of({ messages: [arrived] }) : later];
      }
      if (content instanceof ChatSendMessageQueryContent && !attempts++) throw new Error('Disconnect');
      return [];
    },
  });
  login();
  push(PersonPhoneStatusList.of({ now: clock.now() - aheadMsecs }));
  const done = chat.sendMessage({ groupChat: false, receiverUri: jonas, text: 'Hallo', senderId: 'own-1' });
  await clock.pass(1000);
  await done;
  expect(sentOf(ChatSendMessageQueryContent)).toHaveLength(1);
  expect(sentOf(ChatRequestHistoryContent).map(({ loginId }) => loginId)).toEqual(['session', 'session']);
});

it('does once what the server has done before the session ended without an answer', async () => {
  const question = 'Wann passt es?';
  const own = { sourceJid: me, targetJid: jonas };
  const arrived = [
    CarbonCopyChatMessage.of({ ...own, text: question, vote: new ChatMessageVote() }),
    CarbonCopyChatMessage.of({ ...own, chatRoomInvite: ChatRoomInvite.of({ chatRoomJid: nord }) }),
  ];
  const asked: string[] = [];
  const { chat, clock, push, login, endSession } = setUp({
    answer: (content) => {
      if (content instanceof ChatRequestHistoryContent)
        return [ChatRequestHistoryResponseContent.of({ messages: arrived })];
      const name = content.getClassName();
      if (!/Create|Invitation|Subject|Delete/.test(name)) return [];
      asked.push(name);
      endSession();
      throw new Error('Disconnect');
    },
  });
  login();
  const known = ChatRoomInfo.of({ jId: 'alt@rooms.x.example', name: 'Nord' });
  const made = ChatRoomInfo.of({ jId: nord, name: 'Nord' });
  const renamed = ChatRoomInfo.of({ ...made, subject: 'Umzug' });
  push(ChatRoomListUpdate.of({ addedUpdated: [known] }));
  const poll = { targetJid: jonas, groupChat: false, options: ['Heute', 'Morgen'], multiselect: false };
  const acts: readonly (readonly [act: () => Promise<unknown>, rooms: ChatRoomInfo[]])[] = [
    [() => chat.createChatRoom(ChatRoomInfo.of({ name: 'Nord' })), [known, made]],
    [() => chat.createVote({ ...poll, question }), [known, made]],
    [() => chat.sendInvite(jonas, nord), [known, made]],
    [() => chat.updateChatRoomSubject(renamed), [known, renamed]],
    [() => chat.deleteChatRoom(nord), [known]],
  ];
  const answers: unknown[] = [];
  for (const [act, addedUpdated] of acts) {
    const done = act();
    await clock.pass(10);
    login();
    await clock.pass(1000);
    push(ChatRoomListUpdate.of({ addedUpdated }));
    answers.push(await done);
  }
  expect(answers[0]).toEqual({ chatRoomJid: nord });
  expect(asked).toHaveLength(acts.length);
});

it('takes a reaction back that the user has given, and leaves those of others alone', async () => {
  const { chat, login, sentOf } = setUp();
  login();
  const reactions = [
    ChatMessageReaction.of({ reaction: '👍', senders: [me, jonas] }),
    ChatMessageReaction.of({ reaction: '🎉', senders: [me] }),
    ChatMessageReaction.of({ reaction: '😮', senders: [jonas] }),
  ];
  const target = message({ chatMessageReactions: reactions });
  await chat.updateAndSendMessageReactions({ message: target, reaction: '👍', given: false });
  // Nobody knows whether the first attempt has arrived.
  for (const given of [true, true])
    await chat.updateAndSendMessageReactions({ message: target, reaction: '😮', given });
  const own = sentOf(ChatSendMessageQueryContent).map(({ embedReactions = [] }) =>
    embedReactions.map(({ reaction }) => reaction).join(''),
  );
  expect(own).toEqual(['🎉', '🎉😮', '🎉😮']);
});

it('deletes a message for everybody when an edit leaves nothing of it', async () => {
  const { chat, login, sentOf } = setUp();
  login();
  const edit = { groupChat: false, receiverUri: jonas, text: ' ', updateFor: message({ stableId: 's1' }) };
  await chat.sendMessage(edit);
  await chat.sendMessage({ ...edit, onlyForMe: true });
  expect(sentOf(ChatSendMessageQueryContent)).toEqual([]);
  expect(sentOf(ChatDeleteMessageContent)).toMatchObject([
    { stableId: 's1', deleteForRemote: true },
    { stableId: 's1', deleteForRemote: false },
  ]);
});

it('keeps all of several quick reactions, also of those who know only the ids of the message', async () => {
  const { chat, push, login, sentOf } = setUp();
  login();
  const react = (reaction: string) =>
    chat.updateAndSendMessageReactions({
      message: { stableId: 's1', senderId: '', groupChat: false },
      reaction,
      given: true,
    });
  const sent = () =>
    sentOf(ChatSendMessageQueryContent)
      .splice(0)
      .map(({ embedReactions = [] }) => embedReactions.map(({ reaction }) => reaction).join(''));
  const update = (...reactions: string[]) =>
    push(
      ChatMessageUpdate.of({
        stableId: 's1',
        chatMessageReactions: reactions.map((reaction) =>
          ChatMessageReaction.of({ reaction, senders: [me] }),
        ),
      }),
    );
  push(
    message({
      stableId: 's1',
      chatMessageReactions: [ChatMessageReaction.of({ reaction: '😮', senders: [me] })],
    }),
  );
  await Promise.all([react('👍'), react('❤️')]);
  update('😮', '👍', '❤️');
  await react('🎉');
  // Another device has taken them back.
  update();
  await react('👍');
  expect(sent()).toEqual(['😮👍', '😮👍❤️', '😮👍❤️🎉', '👍']);
});

it('forgets what is unread in a room with the room, and tells so', async () => {
  const { chat, clock, push, login, positions, sentOf } = setUp();
  const read: string[] = [];
  chat.onMarkRead.on(({ jid }) => read.push(jid));
  login();
  positions();
  const room = ChatRoomInfo.of({ jId: nord });
  push(ChatRoomListUpdate.of({ addedUpdated: [room] }));
  push(message({}), message({ groupChat: true, sourceJid: `${nord}/Jonas`, targetJid: nord }));
  expect(chat.onGlobalChatRoomUnreadMessageCount.value).toBe(1);
  push(ChatRoomListUpdate.of({ removed: [room] }));
  expect([chat.onGlobalChatRoomUnreadMessageCount.value, chat.onGlobalUnreadMessageCount.value]).toEqual([
    0, 1,
  ]);
  expect(read).toEqual([nord]);
  await clock.pass(10);
  expect(sentOf(ChatSendMissedCounters).at(-1)?.missedCounters?.missedChatCount).toBe(1);
});

it('counts a reaction until its conversation is read up to there', async () => {
  const { chat, clock, push, login, positions, sentOf } = setUp();
  login();
  positions();
  const notice = { stableId: undefined, messageType: 'ReactionsAdded', date: 200 } as const;
  const [received, reaction] = [message({ date: 150 }), message(notice)];
  push(received, reaction);
  const [, unread] = await firstValueFrom(chat.unreadChatMessages(jonas));
  expect([chat.onGlobalUnreadMessageCount.value, unread?.messageType]).toEqual([2, 'ReactionsAdded']);
  chat.markRead(unread!);
  await clock.pass(10);
  expect(chat.onGlobalUnreadMessageCount.value).toBe(0);
  // The sender hears that the message was read.
  expect(sentOf(ChatSendMarkRead)).toMatchObject([{ date: 200, stableId: received.stableId }]);
});

it.each([
  [1, 'to a message of the user', me, ['ReactionsAdded', 'ReactionsAdded']],
  [0, 'to one of somebody else', 'lena@x.example', ['ReactionsAdded']],
  [0, 'and took it back', me, ['ReactionsAdded', 'ReactionsRemoved']],
] as const)('counts %i when somebody reacted %s', async (expected, _, replyToJid, notices) => {
  const { chat, push, login, positions } = setUp();
  login();
  positions();
  const notice = { stableId: undefined, replyToJid, replyToStableId: 'm', groupChat: true } as const;
  push(
    ...notices.map((messageType) =>
      message({ ...notice, messageType, sourceJid: `${nord}/Jonas`, targetJid: nord }),
    ),
  );
  expect(chat.onGlobalUnreadMessageCount.value).toBe(expected);
  expect(await chat.getNumberOfUnreadMessages(nord)).toBe(expected);
});

it('says in words how somebody reacted', () => {
  const { chat, push, login } = setUp();
  const texts: unknown[] = [];
  chat.onNewChatMessages.on(({ message: { text } }) => texts.push(text));
  login();
  const chatMessageReactions = [ChatMessageReaction.of({ reaction: '☑️' })];
  const notice = { messageType: 'ReactionsAdded', chatMessageReactions } as const;
  push(
    message({ ...notice, text: '/todo Plan' }),
    message({ ...notice, text: 'Plan', groupChat: true, sourceJid: `${nord}/Jonas` }),
    message({
      ...notice,
      chatMessageReactions: [ChatMessageReaction.of({ reaction: '✋' })],
      text: '/todo Plan',
    }),
    message({ ...notice, text: 'http://x.example/vxadata/chatUpload/Foto%201.png?id=7&key=geheim' }),
  );
  expect(texts).toEqual([
    'chatMessage.special.completedTodo Plan',
    'Jonas chatMessage.special.reactedWith ☑️|Plan',
    'chatMessage.special.reactedWith ✋|Plan',
    'chatMessage.special.reactedWith ☑️|Foto 1.png',
  ]);
});

it('lists everybody who writes, also after they were removed from the contacts', () => {
  const { chat, push, login, positions } = setUp();
  const item = ContactListItem.of({ jid: jonas, personId: 7 });
  login();
  positions();
  push(ContactList.of({ full: true, added: [item] }), message({}));
  const listed = () => chat.onContactList.value?.map(({ jid, personId }) => [jid, personId]);
  expect(listed()).toEqual([[jonas, 7]]);
  push(ContactList.of({ removed: [item] }), message({}));
  expect(listed()).toEqual([[jonas, 0]]);
});

it('is in a room when the server shows the user there, and gives up when it does not', async () => {
  const { chat, clock, push, login } = setUp();
  login();
  push(ChatRoomListUpdate.of({ addedUpdated: [ChatRoomInfo.of({ jId: nord })] }));
  const [first, second] = [chat.join(nord), chat.join(nord)];
  await clock.pass(100);
  const online = PresencePresenceStatus.of({ online: true });
  const member = RoomMemberPresenceUpdate.of({ roomChatId: nord, originalChatId: me, status: online });
  push(PresenceUpdateList.of({ roomMemberPresenceUpdates: [member] }));
  expect(await Promise.all([first, second])).toEqual([true, true]);

  const lost = expect(chat.join(nord)).rejects.toThrow('timeout waiting for self presence');
  await clock.pass(6000);
  await lost;
});

it('does not wait for a room that lets nobody in', async () => {
  const { chat, push, login } = setUp();
  login();
  const refused = expect(chat.join(nord)).rejects.toMatchObject({ msg: 'password required' });
  push(ChatErrorNotification.of({ senderJid: `${nord}/Lena`, message: 'password required' }));
  await refused;
});

it('tells "somebody is writing" no longer when nothing more is heard of them', async () => {
  const { chat, clock, push, login } = setUp();
  const states: string[] = [];
  chat.onTypingIndication.on(({ typing }) => states.push(typing));
  login();
  push(message({ text: undefined, typingIndication: 'Active' }));
  await clock.pass(121_000);
  expect(states).toEqual(['Active', 'None']);
});

it('fetches a business card once in five minutes, and shows it to whoever asks meanwhile', async () => {
  const card = VcardPerson.of({ jid: jonas, version: '1' });
  const { chat, clock, login, sentOf } = setUp({
    answer: (content) =>
      content instanceof ChatRequestVcardQueryContent && !content.knownVcardVersionsByJid
        ? [VcardList.of({ vcards: [card] })]
        : [],
  });
  const shown = vi.fn();
  chat.onVcardUpdate.on(shown);
  login();
  for (const wait of [200_000, 110_000]) {
    chat.requestVcardsByJid([jonas]);
    await clock.pass(wait);
  }
  expect([shown.mock.calls.length, sentOf(ChatRequestVcardQueryContent).length]).toEqual([2, 1]);
  chat.requestVcardsByJid([jonas]);
  await clock.pass(10);
  expect(sentOf(ChatRequestVcardQueryContent)[1]?.knownVcardVersionsByJid).toEqual(new Map([[jonas, '1']]));
});

function openCache(): LocalCacheService {
  const storage = new LocalBrowserStorage(new FakePage(undefined, new FakeStorage()), false);
  storage.updateLogin({ userName: 'anna', baseUrl: 'http://x' });
  return new LocalCacheService(storage);
}

it('starts with what was known last, and lets go of rooms that are gone', async () => {
  const cache = openCache();
  const room = (jId: string) => ChatRoomInfo.of({ jId, name: jId });
  const read = message({ date: 50 });

  const first = setUp({ cache });
  first.login();
  first.push(
    ContactList.of({ full: true, version: '7', added: [ContactListItem.of({ jid: jonas, name: 'Jonas' })] }),
    ChatRoomListUpdate.of({ addedUpdated: [room(nord), room('sued@rooms.x.example')] }),
    VcardList.of({ vcards: [VcardPerson.of({ jid: jonas, version: '1', fullDisplay: 'Jonas Keller' })] }),
    ChatMessageMarkRead.of({ jid: jonas, date: 60, sequenceNumber: 3 }),
  );
  first.positions();
  await first.clock.pass(5000);

  const second = setUp({ cache });
  expect(second.chat.onContactList.value).toMatchObject([{ jid: jonas, name: 'Jonas' }]);
  expect([...second.chat.onChatRooms.value!.keys()]).toEqual([nord, 'sued@rooms.x.example']);
  expect(await second.chat.getVcards()).toMatchObject([{ fullDisplay: 'Jonas Keller' }]);
  second.login();
  second.push(ChatRoomListUpdate.of({ addedUpdated: [room(nord)] }), read);
  second.positions();
  expect([...second.chat.onChatRooms.value!.keys()]).toEqual([nord]);
  expect(second.chat.onGlobalUnreadMessageCount.value).toBe(0);

  second.endSession();
  second.login();
  second.push(ChatRoomListUpdate.of({}));
  expect([...second.chat.onChatRooms.value!.keys()]).toEqual([]);
});
