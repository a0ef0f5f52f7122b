import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { CallHistoryActions } from '../entry-views/call-entry-actions';
import { at, callEntry, message, messageWithFile } from '../testing';
import { Deletion } from './deletion';

const [sent, shownFile] = messageWithFile('plan', at(0));

function setUp() {
  const deleteCalls = vi.fn(async () => {});
  const add = vi.fn<ChatOutbox['add']>(async () => {});
  const discard = vi.fn(async () => {});
  const waiting = new DataEventDispatcher([{ id: 'unsent' }]);
  const user = new DataEventDispatcher({ userChatId: 'anna@example.com' });
  TestBed.configureTestingModule({
    providers: [
      Deletion,
      { provide: LoginService, useValue: { user } },
      { provide: ChatOutbox, useValue: { waiting, add, discard } },
      { provide: CallHistoryActions, useValue: { deleteCalls } },
      { provide: NotificationService, useValue: {} },
    ],
  });
  return { deletion: TestBed.inject(Deletion), deleteCalls, add, discard };
}

it('a file is chosen together with its message', () => {
  const { deletion } = setUp();
  deletion.start(shownFile);
  expect(deletion.isChosen(sent)).toBe(true);
  deletion.toggle(sent);
  expect(deletion.messages()).toEqual([]);
});

it('deletes all calls that an entry stands for, and leaves the messages to the outbox', async () => {
  const { deletion, deleteCalls, add, discard } = setUp();
  const callDeleteAllowed = true;
  const [newest, older] = [callEntry(3, at(3), { callDeleteAllowed }), callEntry(2, at(2))];
  deletion.start(newest.withSimilarCalls([older]));
  for (const id of ['own', 'other', 'unsent']) deletion.toggle(message(id, at(5)));
  await deletion.delete(({ stableId }) => stableId === 'own');
  expect(deleteCalls).toHaveBeenCalledWith([newest.content, older.content]);
  expect(
    add.mock.calls.map(([{ text, updateFor, onlyForMe }]) => [text, updateFor?.stableId, onlyForMe]),
  ).toEqual([
    ['', 'own', false],
    ['', 'other', true],
  ]);
  expect(discard).toHaveBeenCalledExactlyOnceWith('unsent');
  expect(deletion.active()).toBe(false);
});
