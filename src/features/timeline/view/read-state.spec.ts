import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { VoipMissedAndUnreadService } from '../contract/missed';
import type { ChatTimelineEntry } from '../entries/chat-entries';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { createRows } from '../list/rows';
import { createContainers } from '../service/containers';
import { at, message } from '../testing';
import { ReadState } from './read-state';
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
