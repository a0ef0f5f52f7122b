import { expect, it } from 'vitest';
import { ChatMessage } from '#api/messages/chat-messages';
import { ContactListItem } from '#api/messages/presence';
import type { ChatTimelineEntry } from '#features/timeline/contract/entries';
import type { TimelineQuickFilter } from '#features/timeline/contract/filter';
import type { SourceState } from '#features/timeline/contract/sources';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { OutgoingMessage } from '../contract/chat';
import type { WaitingMessage } from '../contract/outbox';
import { ChatTimelineEntryServiceImpl } from './chat-source';

const [anna, jonas] = ['anna@x.example', 'jonas@x.example'];

/** What Anna sees of her conversation with Jonas, who has written "Vertrag da?" and would like to be her contact. */
async function shown(searchTerm: string | undefined, unsent: readonly Partial<WaitingMessage>[]) {
  const stored = ChatMessage.of({ stableId: 's1', date: 5, sourceJid: jonas, text: 'Vertrag da?' });
  const invite = { date: new Date(9), contactListItem: ContactListItem.of({ jid: jonas }) };
  const chat = {
    onNewChatMessages: new EventDispatcher(),
    onCopiedChatMessages: new EventDispatcher(),
    onChatMessageUpdated: new EventDispatcher(),
    onDeletedChatMessage: new EventDispatcher(),
    onSubscribed: new DataEventDispatcher(true),
    deletedMessages: new DataEventDispatcher(new Set()),
    incomingInvites: new DataEventDispatcher(new Map([[jonas, invite]])),
    requestHistory: async () => ({ haveMore: false, messages: [stored] }),
  };
  const service = new ChatTimelineEntryServiceImpl({
    chat,
    outbox: { waiting: new DataEventDispatcher(unsent) },
    rooms: { onRoomMemberListChanged: new EventDispatcher(), getChatRoomMemberListCached: () => undefined },
    login: { user: new DataEventDispatcher({ userChatId: anna }) },
    features: { isEnabled: () => false },
  } as never);
  const subject = { jid: jonas, groupChat: false, chatMessages: true, quickFilters: new Set(), searchTerm };
  const filter = {
    ...subject,
    historyCount: 50,
    historyDate: new Date(10),
  } as unknown as TimelineQuickFilter;
  const { promise, resolve } = Promise.withResolvers<SourceState>();
  const data = (_: string, state: SourceState) =>
    void (state.waitingForFirstServerResponse || resolve(state));
  service.subscribe({ subscriptionId: 1, filter, data })!.request(filter);
  const { bundles } = await promise;
  return bundles.map(([entry]) => (entry as ChatTimelineEntry).content.text ?? entry?.type);
}

const unsentMessage = (text: string, updateFor?: string, state: WaitingMessage['state'] = 'Failed') => {
  const message = { receiverUri: jonas, text, groupChat: false };
  const edited = updateFor ? ChatMessage.of({ stableId: updateFor }) : undefined;
  return { id: text, createdAt: 7, state, message: { ...message, updateFor: edited } as OutgoingMessage };
};

it('shows what is still to be sent after what was said, and an edit where its message is not', async () => {
  const unsent = [unsentMessage('Ja'), unsentMessage('Vertrag da!', 's1'), unsentMessage('Weg', 's0')];
  expect(await shown(undefined, unsent)).toEqual(['Vertrag da!', 'Ja', 'Weg', 'IncomingChatInvite']);
});

it('lists in a search only what was said and fits', async () => {
  const unsent = [unsentMessage('Ja'), unsentMessage('Der Vertrag liegt hier')];
  expect(await shown('vertrag', unsent)).toEqual(['Vertrag da?', 'Der Vertrag liegt hier']);
});
