import { expect, it, vi } from 'vitest';
import { SimulatedClock } from '#api/transport/testing';
import type { OutgoingMessage } from '../contract/chat';
import { emptyDraft } from '../contract/draft';
import { uploadFile } from '../upload/file-upload';
import { fakeUploads, files } from '../upload/testing';
import { type HeldMessage, HeldMessages } from './held-messages';

function open(stored = new Map<string, HeldMessage>(), kept = Promise.resolve()) {
  const add = vi.fn((_message: OutgoingMessage) => kept);
  const { service, started } = fakeUploads();
  const store = {
    adopt: async () => [...stored.values()],
    put: async (message: HeldMessage) => void stored.set(message.id, message),
    remove: async (id: string) => void stored.delete(id),
  };
  const [clock, late] = [new SimulatedClock(), vi.fn()];
  const held = new HeldMessages({ add }, service, store, clock, late);
  const write = (text: string) => {
    const message = { receiverUri: 'jonas@x.example', groupChat: false, text };
    const uploads = files.map((file) => uploadFile(service, file));
    held.add({ message, together: false, draft: emptyDraft }, uploads);
  };
  return { held, write, started, stored, clock, late, sent: () => add.mock.calls.map(([{ text }]) => text) };
}

const [a, b] = ['https://x.example/a.txt', 'https://x.example/b.txt'];

it('sends a message with its files in their order, also after a restart', async () => {
  const before = open();
  before.write('Hier');
  await before.started[1]!.finish();
  expect(before.sent()).toEqual([]);
  before.held.destroy();
  await before.started[0]!.finish();

  const after = open(before.stored);
  await vi.waitFor(() => expect(after.started).toHaveLength(2));
  for (const { finish } of after.started.toReversed()) await finish();
  expect([before.sent(), after.sent()]).toEqual([[], [a, b, 'Hier']]);
  expect([after.held.waiting.value, after.stored.size]).toEqual([[], 0]);
});

it('leaves the message to the outbox at once, so that no restart sends it twice, and keeps what that cannot take', async () => {
  const kept = Promise.withResolvers<void>();
  const { write, started, stored, sent } = open(new Map(), kept.promise);
  write('Hier');
  for (const { finish } of started) await finish();
  expect([sent(), stored.size]).toEqual([[a, b, 'Hier'], 0]);
  kept.reject(new Error('Its window has closed'));
  await vi.waitFor(() => expect(stored.size).toBe(1));
});

it('gives back a message whose file cannot be sent, and says so when nobody takes it', async () => {
  const { held, write, started, stored, clock, late, sent } = open();
  write('Hier');
  await started[0]!.fail();
  await started[1]!.finish();
  expect(held.waiting.value).toMatchObject([{ state: 'Failed', message: { text: 'Hier' } }]);
  expect(late).not.toHaveBeenCalled();
  await clock.pass(1000);
  expect(late).toHaveBeenCalledOnce();
  const states = held.takeBack(held.waiting.value![0]!).map(({ status }) => status().state);
  expect([states, held.waiting.value, stored.size, sent()]).toEqual([['Failed', 'Completed'], [], 0, []]);
});
