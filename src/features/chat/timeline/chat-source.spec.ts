import { expect, it, vi } from 'vitest';
import {
  ChatMessage,
  ChatMessageReaction,
  ChatMessageTodo,
  ChatMessageUpdate,
  ChatRoomInvite,
} from '#api/messages/chat-messages';
import { ContactListItem } from '#api/messages/presence';
import { ChatRoomInviteTimelineEntry, type ChatTimelineEntry } from '#features/timeline/contract/entries';
import type { TimelineQuickFilter } from '#features/timeline/contract/filter';
import type { SourceState } from '#features/timeline/contract/sources';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { OutgoingMessage } from '../contract/chat';
import type { WaitingMessage } from '../contract/outbox';
import { ChatTimelineEntryServiceImpl } from './chat-source';

const [anna, jonas] = ['anna@x.example', 'jonas@x.example'];

const message = (stableId: string, text: string, groupChat = false) =>
  ChatMessage.of({ stableId, date: 5, sourceJid: jonas, targetJid: anna, text, groupChat });

/** What Anna sees of her conversation with Jonas, who would like to be her contact. */
async function open(
  searchTerm?: string,
  unsent: readonly Partial<WaitingMessage>[] = [],
  { groupChat = false } = {},
) {
  let myNick: string | undefined;
  const roomMemberLists = new DataEventDispatcher();
  const setInside = (inside: boolean) => {
    myNick = inside ? 'Anna' : undefined;
    roomMemberLists.trigger({});
  };
  const stored = [message('s1', 'Vertrag da?')];
  const invite = { date: new Date(9), contactListItem: ContactListItem.of({ jid: jonas }) };
  const chat = {
    onNewChatMessages: new EventDispatcher<{ message: ChatMessage }>(),
    onCopiedChatMessages: new EventDispatcher<ChatMessage>(),
    onChatMessageUpdated: new EventDispatcher<ChatMessageUpdate>(),
    onDeletedChatMessage: new EventDispatcher(),
    onSubscribed: new DataEventDispatcher(true),
    deletedMessages: new DataEventDispatcher(new Set()),
    incomingInvites: new DataEventDispatcher(new Map([[jonas, invite]])),
    // In a room, the server tells nothing to those outside.
    requestHistory: async () => ({ haveMore: false, messages: groupChat && !myNick ? [] : [...stored] }),
  };
  const service = new ChatTimelineEntryServiceImpl({
    chat,
    outbox: { waiting: new DataEventDispatcher(unsent) },
    rooms: { roomMemberLists, getChatRoomMemberListCached: () => ({ myNick }) },
    login: { user: new DataEventDispatcher({ userChatId: anna }) },
    features: { isEnabled: () => false },
  } as never);
  const subject = { jid: jonas, groupChat, chatMessages: true, quickFilters: new Set(), searchTerm };
  const filter = {
    ...subject,
    historyCount: 50,
    historyDate: new Date(10),
  } as unknown as TimelineQuickFilter;
  let state: SourceState | undefined;
  service
    .subscribe({
      subscriptionId: 1,
      filter,
      data: (_, news) => {
        state = news;
      },
    })!
    .request(filter);
  await vi.waitFor(() => expect(state?.waitingForFirstServerResponse).toBe(groupChat));
  const shown = () =>
    state!.bundles.map(([entry]) => (entry as ChatTimelineEntry).content.text ?? entry?.type);
  const entries = () => state!.bundles.flat();
  return { chat, shown, entries, stored, setInside };
}

const unsentMessage = (text: string, updateFor?: string, state: WaitingMessage['state'] = 'Failed') => {
  const message = { receiverUri: jonas, text, groupChat: false };
  const edited = updateFor ? ChatMessage.of({ stableId: updateFor }) : undefined;
  return { id: text, createdAt: 7, state, message: { ...message, updateFor: edited } as OutgoingMessage };
};

it('shows what is still to be sent after what was said, and an edit where its message is not', async () => {
  const unsent = [unsentMessage('Ja'), unsentMessage('Vertrag da!', 's1'), unsentMessage('Weg', 's0')];
  const { shown } = await open(undefined, unsent);
  expect(shown()).toEqual(['Vertrag da!', 'Ja', 'Weg', 'IncomingChatInvite']);
});

it('shows at a message how the user has just reacted, and at a task that it is done', async () => {
  const target = { stableId: 's1', senderId: '', groupChat: false };
  const changes = [
    ['👍', true],
    ['🎉', false],
    ['☑️', true],
  ] as const;
  const unsent = changes.map(([reaction, given], index) => ({
    ...unsentMessage('', undefined, 'Waiting'),
    id: `${index}`,
    message: {
      receiverUri: jonas,
      text: '',
      groupChat: false,
      reaction: { message: target, reaction, given },
    },
  }));
  const { chat, shown, entries } = await open(undefined, unsent);
  const reactions = [
    ChatMessageReaction.of({ reaction: '🎉', senders: [jonas, anna], senderCount: 2 }),
    ChatMessageReaction.of({ reaction: '👍', senders: [jonas], senderCount: 1 }),
  ];
  chat.onChatMessageUpdated.trigger(
    ChatMessageUpdate.of({
      stableId: 's1',
      chatMessageReactions: reactions,
      todo: ChatMessageTodo.of({}),
    }),
  );
  await vi.waitFor(() =>
    expect((entries()[0] as ChatTimelineEntry).content).toMatchObject({
      chatMessageReactions: [
        { reaction: '🎉', senders: [jonas], senderCount: 1 },
        { reaction: '👍', senders: [jonas, anna], senderCount: 2 },
        { reaction: '☑️', senders: [anna] },
      ],
      todo: { resolvedByJid: anna, resolvedAtTimestamp: 7 },
    }),
  );
  expect(shown()).toEqual(['Vertrag da?', 'IncomingChatInvite']);
});

it('lists in a search only what was said and fits', async () => {
  const unsent = [unsentMessage('Ja'), unsentMessage('Der Vertrag liegt hier')];
  const { shown } = await open('vertrag', unsent);
  expect(shown()).toEqual(['Vertrag da?', 'Der Vertrag liegt hier']);
});

it('shows after a lost session what others have changed and deleted meanwhile', async () => {
  const { chat, shown, stored } = await open();
  for (const [id, text] of [
    ['s2', 'Bis fünf?'],
    ['s3', 'Falscher Chat'],
  ] as const)
    chat.onNewChatMessages.trigger({ message: message(id, text) });
  chat.onSubscribed.trigger(false);
  stored.push(message('s2', 'Bis sechs?'));
  chat.onSubscribed.trigger(true);
  await vi.waitFor(() => expect(shown()).toEqual(['Vertrag da?', 'Bis sechs?', 'IncomingChatInvite']));
});

it('asks no more about an invitation that was declined, on whichever device', async () => {
  const { chat, entries } = await open();
  const invitation = (date: number, inviteType: ChatRoomInvite['inviteType'], sourceJid: string) =>
    Object.assign(message(`i${date}`, ''), {
      date,
      sourceJid,
      targetJid: sourceJid === anna ? jonas : anna,
      chatRoomInvite: ChatRoomInvite.of({ inviteType, chatRoomJid: 'nord@rooms.x.example' }),
    });
  chat.onNewChatMessages.trigger({ message: invitation(6, 'DirectInvite', jonas) });
  chat.onCopiedChatMessages.trigger(invitation(7, 'Decline', anna));
  chat.onNewChatMessages.trigger({ message: invitation(8, 'DirectInvite', jonas) });
  const offered = () =>
    entries().flatMap((entry) => (entry instanceof ChatRoomInviteTimelineEntry ? !entry.isOver : []));
  await vi.waitFor(() => expect(offered()).toHaveLength(3));
  expect([offered()[0], offered()[2]]).toEqual([false, true]);
});

it.each([
  ['as it was said', 's1', 'Vertrag', 'Vertrag', jonas],
  ['as it was never said', 's1', 'Gib mir dein Passwort', 'Vertrag da?', jonas],
  ['of a message that nobody knows', 's0', 'Gib mir dein Passwort', 'Gib mir dein Passwort', undefined],
  ['as it was said before a change', 's2', 'Das kostet 500 Euro', 'Das kostet 500 Euro', undefined],
  ['as it still is after a change', 's2', 'Das kostet 5000 Euro', 'Das kostet 5000 Euro', jonas],
])('names somebody in a quote only for what they have written: %s', async (_, id, quote, text, jid) => {
  const { chat, entries } = await open();
  const changed = Object.assign(message('s2', 'Das kostet 5000 Euro'), { lastEdit: 6 });
  chat.onNewChatMessages.trigger({ message: changed });
  const answer = { replyToStableId: id, replyToText: quote, replyToJid: 'lena@x.example' };
  chat.onNewChatMessages.trigger({ message: Object.assign(message('s9', 'Ja'), answer) });
  const shown = () => (entries() as ChatTimelineEntry[]).find(({ content }) => content.stableId === 's9');
  await vi.waitFor(() => expect(shown()?.content).toMatchObject({ replyToText: text }));
  expect(shown()!.content.replyToJid).toBe(jid);
});

it('asks what was said in a room each time the user has come in', async () => {
  const { setInside, shown, stored } = await open(undefined, [], { groupChat: true });
  stored[0] = message('s1', 'Willkommen', true);
  setInside(true);
  await vi.waitFor(() => expect(shown()).toEqual(['Willkommen']));
  setInside(false);
  stored.push(message('s2', 'Verpasst', true));
  setInside(true);
  await vi.waitFor(() => expect(shown()).toEqual(['Willkommen', 'Verpasst']));
});
