import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { ChatMessageMarker } from '#api/messages/chat-messages';
import { ChatService } from '#features/chat/contract/chat';
import { VoipMissedAndUnreadService } from '../contract/missed';
import type { ChatTimelineEntry } from '../entries/chat-entries';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { createRows } from '../list/rows';
import { createContainers } from '../service/containers';
import { at, message } from '../testing';
import { lastRead, ReadState } from './read-state';
import { TimelineModel } from './timeline-model';

const jid = 'jonas@x.example';

it.each([
  ['a whole conversation up to the last message in sight', undefined, ['markRead', 'urgent']],
  ['only what a search has found', 'Vertrag', ['markShown', 'found', 'urgent']],
])('counts as read %s', async (_, searchTerm, expected) => {
  const entries = [message('found', at(1)), message('urgent', at(2))] as ChatTimelineEntry[];
  const read = vi.fn<(how: string, ...ids: unknown[]) => void>();
  const chat = {
    unreadChatMessages: () => of(entries.map(({ content }) => content)),
    readUpTo: async () => 0,
    markRead: ({ stableId }: { stableId?: string }) => read('markRead', stableId),
    markShown: (shown: readonly { stableId?: string }[]) =>
      read('markShown', ...shown.map(({ stableId }) => stableId)),
  };
  const result = { values: createContainers(entries) };
  const filter = new TimelineQuickFilter({ jid, searchTerm });
  const model = { type: () => 'OneOnOne', filter: () => filter, result: () => result, loading: () => false };
  TestBed.configureTestingModule({
    providers: [
      ReadState,
      { provide: TimelineModel, useValue: { ...model, failed: () => [] } },
      { provide: ChatService, useValue: chat },
      { provide: VoipMissedAndUnreadService, useValue: {} },
      { provide: LoginService, useValue: { user: { value: { userChatId: 'anna@x.example' } } } },
    ],
  });
  const state = TestBed.inject(ReadState);
  state.watched.set(true);
  TestBed.tick();
  state.lookSoon(() => createRows(result.values));
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  expect(read.mock.calls[0]).toEqual(expected);
});

it('knows up to where each of several people has read', () => {
  const messageMarkers = [ChatMessageMarker.of({ type: 'Displayed' })];
  const to = (targetJid: string, minute: number, more = {}) =>
    message('', at(minute), { targetJid, ...more });
  const days = createContainers([
    to('jonas@x.example', 1),
    to('jonas@x.example', 2, { messageMarkers }),
    to('david@x.example', 3),
    to('jonas@x.example', 4),
  ]);
  expect([...lastRead(days)]).toEqual([['jonas@x.example', at(2)]]);
});
