import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { CallHistoryActions } from '../entry-views/call-entry-actions';
import { at, callEntry, message, messageWithFile } from '../testing';
import { Deletion } from './deletion';

const [sent, shownFile] = messageWithFile('plan', at(0));

function setUp(deleteMessage: (message: ChatMessageData) => Promise<void>) {
  const deleteCalls = vi.fn(async () => {});
  const publishError = vi.fn();
  const discard = vi.fn(async () => {});
  const waiting = new DataEventDispatcher([{ id: 'unsent' }]);
  TestBed.configureTestingModule({
    providers: [
      Deletion,
      { provide: ChatService, useValue: { deleteMessage } },
      { provide: ChatOutbox, useValue: { waiting, discard } },
      { provide: CallHistoryActions, useValue: { deleteCalls } },
      { provide: NotificationService, useValue: { publishError } },
    ],
  });
  return { deletion: TestBed.inject(Deletion), deleteCalls, discard, publishError };
}

it('a file is chosen together with its message', () => {
  const { deletion } = setUp(async () => {});
  deletion.start(shownFile);
  expect(deletion.isChosen(sent)).toBe(true);
  deletion.toggle(sent);
  expect(deletion.messages()).toEqual([]);
});

it('deletes all calls that an entry stands for, and only what was refused stays chosen', async () => {
  const { deletion, deleteCalls, discard, publishError } = setUp(async ({ stableId }) => {
    if (stableId !== 'gone') throw new Error('NOT_NOW');
  });
  const callDeleteAllowed = true;
  const [newest, older] = [callEntry(3, at(3), { callDeleteAllowed }), callEntry(2, at(2))];
  deletion.start(newest.withSimilarCalls([older]));
  for (const id of ['gone', 'kept', 'unsent']) deletion.toggle(message(id, at(5)));
  await deletion.delete();
  expect(deleteCalls).toHaveBeenCalledWith([newest.content, older.content]);
  expect(deletion.messages().map(({ content }) => content.stableId)).toEqual(['kept']);
  expect(deletion.calls()).toEqual([]);
  expect(discard).toHaveBeenCalledExactlyOnceWith('unsent');
  expect(publishError).toHaveBeenCalledOnce();
});
