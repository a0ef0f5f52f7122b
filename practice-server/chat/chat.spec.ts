import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  CarbonCopyChatMessage,
  ChatMessage,
  ChatMessageEmbedReaction,
  ChatMessageMarkRead,
  ChatMessageMarkReadDone,
  ChatMessageUpdate,
  ChatMessageVoteInit,
  ChatMessageVoteOptionInit,
} from '#api/messages/chat-messages';
import {
  ChatRoomAdminInfo,
  ChatRoomAffiliationRoleChange,
  ChatRoomInfo,
  ChatRoomListUpdate,
  ChatSubscribeQueryContent,
  ChatSubscribeResponse,
} from '#api/messages/chat-rooms';
import {
  ChatBuddyUpdateContent,
  ChatCreateVoteQueryContent,
  ChatDeleteMessageContent,
  ChatJoinRoomContent,
  ChatLeaveRoomContent,
  ChatRequestHistoryContent,
  type ChatRequestHistoryResponseContent,
  ChatRoomPrivilegeChangeRequestContent,
  ChatSendChatRoomCreateQueryContent,
  ChatSendChatRoomSubjectQueryContent,
  ChatSendChatRoomUpdateQueryContent,
  ChatSendInvitationQueryContent,
  ChatSendMarkRead,
  ChatSendMessageQueryContent,
  type ChatSendMessageResponseContent,
  type ChatSendQueryContent,
  ChatSendSubscriptionEventQueryContent,
  ChatUpdateVoteQueryContent,
  type SubscriptionEvent,
} from '#api/messages/chat-sending';
import type { Content } from '#api/messages/envelope';
import {
  type ChatRoomAffiliation,
  type ChatRoomRole,
  ContactList,
  PresencePresenceStatus,
  PresenceUpdateList,
} from '#api/messages/presence';
import { downloadUrl } from '../files/store';
import { createAskers, logIn as logInClient } from '../queries/testing';
import { Server } from '../server';
import { addSampleChat } from './sample';

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 10, 12, 14), toFake: ['Date', 'setTimeout'] });
});
afterEach(() => void vi.useRealTimers());

const jid = (name: string) => `${name}@orvane.example`;
const everything = ChatSubscribeQueryContent.of({
  presence: PresencePresenceStatus.of({ online: true }),
  contactList: true,
  onlineMessages: true,
  subscribeForPresence: true,
  subscribeForChatRooms: true,
  subscribeForDeletedMessages: true,
  subscribeForReactionsAddedMessages: true,
  requestRecentMessagesAfterDate: 0,
});

async function setUp() {
  const server = new Server({ port: 0 });
  addSampleChat(server.chat, 'http://localhost/');
  const askAs = createAskers(server);
  const logIn = async (name: string) => {
    const ask = askAs(name);
    const heard = await ask<Content>('/chat/subscribe', everything, true);
    const { loginId } = heard[0] as ChatSubscribeResponse;
    const send = async <T = ChatSendMessageResponseContent>(content: ChatSendQueryContent) =>
      (await ask<T>('/chat/send', Object.assign(content, { loginId })))[0]!;
    const say = (to: string, text: string, more = {}) =>
      send(ChatSendMessageQueryContent.of({ receiverUri: to, text, ...more }));
    /** What came since the last look, of one kind. */
    const news = <T extends Content>(type: new () => T): T[] =>
      heard.splice(0).filter((content): content is T => content instanceof type);
    return { heard, send, say, news };
  };
  return { server, logIn };
}

it('tells a client first who is there, what they talked about and what of it is new', async () => {
  const { server, logIn } = await setUp();
  const { heard, send } = await logIn('lena');
  const kinds = heard.map((content) => content.constructor);
  expect(kinds[0]).toBe(ChatSubscribeResponse);
  expect(kinds.at(-1)).toBe(ChatMessageMarkReadDone);
  const find = <T>(type: new () => T) =>
    heard.find((content): content is T & Content => content instanceof type)!;
  expect(find(ContactList)).toMatchObject({
    full: true,
    added: expect.arrayContaining([expect.objectContaining({ name: 'Jonas Keller', groups: ['Vertrieb'] })]),
  });
  expect(find(ChatRoomListUpdate).addedUpdated!.map(({ name }) => name)).toEqual([
    'Projekt Nordlicht',
    'Kundendienst',
    'International desk',
  ]);
  expect(find(PresenceUpdateList).presenceUpdates).toContainEqual(
    expect.objectContaining({ name: 'Sofia Marković', status: expect.objectContaining({ online: false }) }),
  );

  const room = server.chat.rooms.findByName('Projekt Nordlicht')!.jid;
  const read = new Map(
    heard
      .filter((content) => content instanceof ChatMessageMarkRead)
      .map((position) => [position.jid, position.date]),
  );
  const history = ChatRequestHistoryContent.of({ requestJids: [room], groupChat: true });
  const { messages } = await send<ChatRequestHistoryResponseContent>(history);
  expect(messages!.filter(({ date }) => date > read.get(room)!)).toHaveLength(5);
});

describe('a message', () => {
  it('reaches the partner and the own devices, and tells when it was read', async () => {
    const { logIn } = await setUp();
    const [anna, phone, jonas, david] = [
      await logIn('anna'),
      await logIn('anna'),
      await logIn('jonas'),
      await logIn('david'),
    ];
    for (const one of [anna, phone, jonas, david]) one.heard.length = 0;

    const { stableId } = await anna.say(jid('jonas'), 'Schau mal: https://example.com @david@orvane.example');
    const [message] = jonas.news(ChatMessage);
    expect(message).toMatchObject({ stableId, sourceJid: jid('anna'), targetJid: jid('jonas') });
    expect(message).not.toBeInstanceOf(CarbonCopyChatMessage);
    expect(message!.chatMessageEmbeds!.map(({ chatMessageEmbedType: type }) => type)).toEqual([
      'RemoteUrl',
      'UserMention',
    ]);
    expect(phone.news(CarbonCopyChatMessage)).toMatchObject([{ stableId, sent: true }]);
    expect(david.heard).toEqual([]);

    await jonas.send(ChatSendMarkRead.of({ jid: jid('anna'), stableId, date: message!.date }));
    expect(jonas.news(ChatMessageMarkRead)).toMatchObject([{ jid: jid('anna'), date: message!.date }]);
    expect(phone.news(ChatMessageUpdate)).toMatchObject([
      { stableId, messageMarkers: [{ type: 'Displayed' }] },
    ]);
  });

  it('can be changed, answered with an emoji and taken back, by whom it belongs to', async () => {
    const { logIn } = await setUp();
    const [anna, jonas] = [await logIn('anna'), await logIn('jonas')];
    const { stableId } = await anna.say(jid('jonas'), '/todo Angebot schreiben');
    jonas.heard.length = 0;

    await anna.say(jid('jonas'), 'Vertrag schreiben', { updateToStableId: stableId });
    expect(jonas.news(ChatMessageUpdate)).toMatchObject([{ stableId, plainText: 'Vertrag schreiben' }]);

    const react = (...reactions: string[]) => {
      const embedReactions = reactions.map((reaction) => ChatMessageEmbedReaction.of({ reaction }));
      return jonas.send(ChatSendMessageQueryContent.of({ replyToStableId: stableId, embedReactions }));
    };
    anna.heard.length = 0;
    await react('☑️', '👍');
    expect(anna.heard).toMatchObject([
      { messageType: 'ReactionsAdded', text: '/todo Vertrag schreiben' },
      {
        todo: { resolvedByJid: jid('jonas') },
        chatMessageReactions: [{ senderCount: 1 }, { reaction: '👍' }],
      },
    ]);
    await react('👍');
    expect(anna.news(ChatMessageUpdate).at(-1)!.todo!.resolvedAtTimestamp).toBeUndefined();

    const remove = ChatDeleteMessageContent.of({ stableId, deleteForRemote: true });
    expect(await jonas.send(remove)).toMatchObject({ error: 'ACCESS_DENIED' });
    anna.heard.length = 0;
    await anna.send(remove);
    expect(anna.heard).toMatchObject([{ stableId }]);
  });
});

it('pages back through a conversation', async () => {
  const { logIn } = await setUp();
  const anna = await logIn('anna');
  for (let i = 0; i < 70; i++) {
    vi.advanceTimersByTime(1000);
    await anna.say(jid('jonas'), `Nachricht ${i}`);
  }
  const read = async (start: number, end: number, more = {}) => {
    const range = { requestHistoryStartCount: start, requestHistoryEndCount: end };
    const request = ChatRequestHistoryContent.of({ requestJids: [jid('jonas')], ...range, ...more });
    const { messages, haveMore } = await anna.send<ChatRequestHistoryResponseContent>(request);
    return [messages!.length, messages![0]?.text, messages!.at(-1)?.text, haveMore];
  };
  expect(await read(0, 50)).toEqual([50, 'Nachricht 20', 'Nachricht 69', true]);
  expect(await read(50, 70)).toEqual([20, 'Nachricht 0', 'Nachricht 19', true]);
  expect(await read(0, 50, { searchTerm: 'nachricht 12' })).toEqual([
    1,
    'Nachricht 12',
    'Nachricht 12',
    false,
  ]);
});

it('finds a file by its name, and not by its address', async () => {
  const { server, logIn } = await setUp();
  const anna = await logIn('anna');
  const name = 'Angebot Müller.pdf';
  const slot = server.files.openSlot();
  slot.file = server.files.add({ name, mimeType: 'application/pdf', content: new Uint8Array() });
  const address = `${downloadUrl('http://localhost/', name)}?id=${slot.uploadId}&key=${slot.key}`;
  await anna.say(jid('ruth'), address);
  const find = async (searchTerm: string) => {
    const request = ChatRequestHistoryContent.of({ requestJids: [jid('ruth')], searchTerm });
    return (await anna.send<ChatRequestHistoryResponseContent>(request)).messages!.map(({ text }) => text);
  };
  expect([await find('müller'), await find('upload')]).toEqual([[address], []]);
});

it('opens rooms to whom somebody has invited', async () => {
  const { logIn } = await setUp();
  const [anna, jonas, ruth] = [await logIn('anna'), await logIn('jonas'), await logIn('ruth')];
  const chatRoomInfo = ChatRoomInfo.of({ name: 'Sommerfest' });
  const { chatRoomJid } = await anna.send<{ chatRoomJid: string }>(
    ChatSendChatRoomCreateQueryContent.of({ chatRoomInfo }),
  );
  const join = ChatJoinRoomContent.of({ chatroomJid: chatRoomJid });
  expect(await jonas.send(join)).toMatchObject({ msg: 'Registration required' });

  jonas.heard.length = ruth.heard.length = 0;
  await anna.send(ChatSendInvitationQueryContent.of({ chatRoomJid, inviteReceiverJid: jid('jonas') }));
  expect(jonas.news(ChatMessage)).toMatchObject([{ chatRoomInvite: { chatRoomJid } }]);
  await jonas.send(join);
  expect(jonas.news(PresenceUpdateList)[0]!.roomMemberPresenceUpdates).toMatchObject([
    { nick: 'Anna Berg', role: 'Moderator' },
    { nick: 'Jonas Keller' },
  ]);

  const options = ['Freitag', 'Samstag'].map((text) => ChatMessageVoteOptionInit.of({ text }));
  const vote = ChatMessageVoteInit.of({ options });
  const poll = { receiverUri: chatRoomJid, groupChat: true, text: 'Wann?', vote };
  const { stableId } = await anna.send(ChatCreateVoteQueryContent.of(poll));
  await jonas.send(ChatUpdateVoteQueryContent.of({ voteStableId: stableId, addVoteForIndices: [1] }));
  expect(anna.news(ChatMessageUpdate).at(-1)!.vote!.options).toMatchObject([
    { voteCount: 0 },
    { voterJids: [jid('jonas')] },
  ]);
  expect(ruth.heard).toEqual([]);
});

it('shows a room that is open to everybody, with its picture, to all but those who were banned', async () => {
  const { logIn } = await setUp();
  const [anna, ruth] = [await logIn('anna'), await logIn('ruth')];
  ruth.heard.length = 0;
  const adminInfo = ChatRoomAdminInfo.of({ visibilityAccess: 'Internal', joinAccess: 'Internal' });
  const chatRoomInfo = ChatRoomInfo.of({ name: 'Sommerfest', changeAvatarDocumentId: 7, adminInfo });
  const { chatRoomJid } = await anna.send<{ chatRoomJid: string }>(
    ChatSendChatRoomCreateQueryContent.of({ chatRoomInfo }),
  );
  const shown = { jId: chatRoomJid, avatarAttachmentId: 7 };
  expect(ruth.news(ChatRoomListUpdate)).toMatchObject([{ addedUpdated: [{ ...shown, joinAccess: true }] }]);
  const join = () => ruth.send(ChatJoinRoomContent.of({ chatroomJid: chatRoomJid }));
  await join();
  const change = { chatRoomJid, affectedUserJid: jid('ruth') };
  const remove = (targetAffiliation: ChatRoomAffiliation) =>
    anna.send(ChatRoomPrivilegeChangeRequestContent.of({ ...change, targetAffiliation }));
  await remove('None');
  await join();
  ruth.heard.length = 0;
  await remove('Outcast');
  expect(ruth.news(ChatRoomListUpdate)).toMatchObject([{ removed: [shown] }]);
  expect(await join()).toMatchObject({ msg: 'User is banned' });
});

it("keeps somebody out, or from writing, until the room's owner changes that, who can always come back", async () => {
  const { server, logIn } = await setUp();
  const [anna, jonas, david] = [await logIn('anna'), await logIn('jonas'), await logIn('david')];
  const adminInfo = ChatRoomAdminInfo.of({ visibilityAccess: 'Members', joinAccess: 'Members' });
  const chatRoomInfo = ChatRoomInfo.of({ name: 'Sommerfest', subject: 'Am Freitag', adminInfo });
  const { chatRoomJid } = await anna.send<{ chatRoomJid: string }>(
    ChatSendChatRoomCreateQueryContent.of({ chatRoomInfo }),
  );
  const invite = (who: typeof anna, name: string) =>
    who.send(ChatSendInvitationQueryContent.of({ chatRoomJid, inviteReceiverJid: jid(name) }));
  const join = (who: typeof anna) => who.send(ChatJoinRoomContent.of({ chatroomJid: chatRoomJid }));
  const leave = (who: typeof anna) => who.send(ChatLeaveRoomContent.of({ chatroomJid: chatRoomJid }));
  const change = (targetAffiliation: ChatRoomAffiliation, targetRole?: ChatRoomRole) =>
    anna.send(
      ChatRoomPrivilegeChangeRequestContent.of({
        chatRoomJid,
        affectedUserJid: jid('david'),
        targetAffiliation,
        targetRole,
      }),
    );
  for (const [name, who] of Object.entries({ jonas, david })) {
    await invite(anna, name);
    await join(who);
  }

  await change('Member', 'Visitor');
  await leave(david);
  // The first answer may have got lost.
  expect(await leave(david)).toEqual(await leave(jonas));
  await invite(anna, 'jonas');
  await join(jonas);
  expect(await join(david)).toMatchObject({ msg: 'Registration required' });
  await invite(jonas, 'david');
  await join(david);
  const newSubject = 'Am Samstag';
  const refused = await david.send(ChatSendChatRoomSubjectQueryContent.of({ chatRoomJid, newSubject }));
  expect(refused).toMatchObject({ error: 'ACCESS_DENIED' });
  expect(server.chat.rooms.get(chatRoomJid)!.info.subject).toBe('Am Freitag');

  await change('Outcast');
  expect(await invite(jonas, 'david')).toMatchObject({ error: 'ACCESS_DENIED' });
  expect(await join(david)).toMatchObject({ msg: 'User is banned' });
  await invite(anna, 'david');
  await join(david);
  await leave(anna);
  await join(anna);
  expect([...server.chat.rooms.get(chatRoomJid)!.members].sort()).toEqual(
    ['anna', 'david', 'jonas'].map(jid),
  );
});

it('lets the owner of a room give rights and take them back', async () => {
  const { logIn } = await setUp();
  const [anna, jonas] = [await logIn('anna'), await logIn('jonas')];
  const chatRoomInfo = ChatRoomInfo.of({ name: 'Sommerfest' });
  const { chatRoomJid } = await anna.send<{ chatRoomJid: string }>(
    ChatSendChatRoomCreateQueryContent.of({ chatRoomInfo }),
  );
  const come = async () => {
    await anna.send(ChatSendInvitationQueryContent.of({ chatRoomJid, inviteReceiverJid: jid('jonas') }));
    await jonas.send(ChatJoinRoomContent.of({ chatroomJid: chatRoomJid }));
    const joined = jonas.news(PresenceUpdateList).at(-1)!.roomMemberPresenceUpdates!;
    return joined.find(({ nick }) => nick === 'Jonas Keller');
  };
  const change = async (targetAffiliation: ChatRoomAffiliation, targetRole?: ChatRoomRole) => {
    const affectedUserJid = jid('jonas');
    const wanted = { chatRoomJid, affectedUserJid, targetAffiliation, targetRole };
    await anna.send(ChatRoomPrivilegeChangeRequestContent.of(wanted));
    const told = jonas.news(ChatRoomAffiliationRoleChange).at(-1);
    return [told?.newAffiliation, told?.newRole];
  };
  await come();
  expect(await change('Member', 'Moderator')).toEqual(['Member', 'Moderator']);
  expect(await change('Admin')).toEqual(['Admin', 'Moderator']);
  expect(await change('Member', 'Participant')).toEqual(['Member', 'Participant']);
  await change('Admin');
  await change('None');
  expect(await come()).toMatchObject({ affiliation: 'Member', role: 'Participant' });
});

it('lets those write, invite and see others in a room whom its rules name', async () => {
  const { logIn } = await setUp();
  const [anna, jonas] = [await logIn('anna'), await logIn('jonas')];
  const rules = {
    voiceAccess: 'Moderators',
    inviteAccess: 'Admins',
    participantListAccess: 'Owners',
  } as const;
  const chatRoomInfo = ChatRoomInfo.of({ name: 'Sommerfest' });
  const { chatRoomJid } = await anna.send<{ chatRoomJid: string }>(
    ChatSendChatRoomCreateQueryContent.of({ chatRoomInfo }),
  );
  await anna.send(ChatSendInvitationQueryContent.of({ chatRoomJid, inviteReceiverJid: jid('jonas') }));
  await jonas.send(ChatJoinRoomContent.of({ chatroomJid: chatRoomJid }));
  const seenBy = ({ heard }: typeof anna) => {
    const told = heard.splice(0);
    const room = told.findLast((news) => news instanceof ChatRoomListUpdate)?.addedUpdated?.[0];
    const members = told.flatMap((news) =>
      news instanceof PresenceUpdateList ? (news.roomMemberPresenceUpdates ?? []) : [],
    );
    const role = members.findLast(({ nick }) => nick === 'Jonas Keller')?.role;
    return [room?.inviteAccess, room?.participantListAccess, role];
  };
  expect(seenBy(jonas)).toEqual([true, true, 'Participant']);
  const changed = ChatRoomInfo.of({ ...chatRoomInfo, adminInfo: ChatRoomAdminInfo.of(rules) });
  await anna.send(ChatSendChatRoomUpdateQueryContent.of({ chatRoomJid, chatRoomInfo: changed }));
  expect(seenBy(jonas)).toEqual([false, false, 'Visitor']);
  expect(seenBy(anna)).toEqual([true, true, 'Visitor']);
});

it('keeps the contact list of each user', async () => {
  const { logIn } = await setUp();
  const [anna, phone] = [await logIn('anna'), await logIn('anna')];
  phone.heard.length = 0;
  await anna.send(ChatBuddyUpdateContent.of({ buddyJid: jid('jonas'), groups: ['Favoriten'] }));
  await anna.send(ChatBuddyUpdateContent.of({ buddyJid: jid('david'), remove: true }));
  expect(phone.news(ContactList)).toMatchObject([
    { changed: [{ jid: jid('jonas'), name: 'Jonas Keller', groups: ['Favoriten'] }] },
    { removed: [{ jid: jid('david') }] },
  ]);
});

it('makes contacts of two people once the second one agrees', async () => {
  const { logIn } = await setUp();
  const [anna, jonas] = [await logIn('anna'), await logIn('jonas')];
  await anna.send(ChatBuddyUpdateContent.of({ buddyJid: jid('jonas'), remove: true }));
  await jonas.send(ChatBuddyUpdateContent.of({ buddyJid: jid('anna'), remove: true }));
  anna.heard.length = jonas.heard.length = 0;
  const tell = (who: typeof anna, name: string, event: SubscriptionEvent) =>
    who.send(ChatSendSubscriptionEventQueryContent.of({ jid: jid(name), event }));
  await tell(jonas, 'anna', 'SubscribeRequest');
  expect(anna.news(ContactList)).toMatchObject([{ added: [{ pendingIn: true, visible: false }] }]);
  await tell(anna, 'jonas', 'SubscribeConfirmation');
  await tell(anna, 'jonas', 'SubscribeRequest');
  expect(jonas.news(ContactList).flatMap(({ changed }) => changed)).toMatchObject([
    { pendingIn: false, visible: true },
  ]);
});

it('takes nothing from a client whose subscription has ended, or is that of somebody else', async () => {
  const { server, logIn } = await setUp();
  await logIn('jonas');
  const { ask, session } = logInClient(server, 'anna');
  const [{ loginId }] = (await ask('/chat/subscribe', { t: 'ChatSubscribe' }, true)) as [{ loginId: string }];
  const say = (loginId?: string) =>
    ask('/chat/send', { t: 'ChatSendMessage', loginId, receiverUri: jid('jonas'), text: 'Hallo' });
  const [jonasLogin] = [...server.chat.logins.keys()];
  expect([await say(), await say(jonasLogin), await say(loginId)]).toMatchObject([
    ['INVALID_QUERY'],
    ['INVALID_QUERY'],
    [{ stableId: expect.any(String) }],
  ]);
  session.end();
  expect([...server.chat.logins.keys()]).toEqual([jonasLogin]);
});

it('shows who is there, and not every reload of a page', async () => {
  const { server, logIn } = await setUp();
  const { news } = await logIn('jonas');
  news(PresenceUpdateList);
  const subscribe = async () => {
    const { ask, session } = logInClient(server, 'anna');
    await ask('/chat/subscribe', { t: 'ChatSubscribe', presence: { online: true, message: 'Da' } }, true);
    return session;
  };
  const seen = () =>
    news(PresenceUpdateList).map(({ presenceUpdates }) => presenceUpdates![0]!.status!.online);
  const session = await subscribe();
  session.end();
  vi.advanceTimersByTime(1000);
  const reloaded = await subscribe();
  vi.advanceTimersByTime(60_000);
  expect(seen()).toEqual([true, true]);
  reloaded.end();
  vi.advanceTimersByTime(10_000);
  expect(seen()).toEqual([false]);
});
