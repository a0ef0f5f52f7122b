import { Observable } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { RejectionReason } from '../contract/errors';
import type { IpcBase } from '../contract/ipc';
import { TestHost } from './testing';

let host: TestHost;
afterEach(() => host.close());

function setUp() {
  host = new TestHost();
  return { host, call: host.open('Call'), main: host.open('Tq'), router: host.router };
}

/** Everything that `from` sent before has been handled by `to` when this ends. */
async function arrived(from: IpcBase, to: IpcBase) {
  const remove = to.handle('arrived', () => true);
  await from.invoke(to.uniqueWindowId, 'arrived');
  remove();
}

/** Notes what arrives on a channel. */
function listen(ipc: IpcBase, channel = 'news') {
  const heard: unknown[] = [];
  ipc.on(channel, (_sender, value: unknown) => heard.push(value));
  return heard;
}

test('windows and the host ask each other, by id and by role', async () => {
  const { call, main, router } = setUp();
  call.ipc.handle('double', ({ senderId }, value: number) => [senderId, value * 2]);
  router.host.handle('who', ({ senderId }) => senderId);

  expect(await main.ipc.invoke('Call', 'double', 4)).toEqual([main.id, 8]);
  expect(await call.ipc.invoke(call.id, 'double', 5)).toEqual([call.id, 10]);
  expect(await router.host.invoke('Call', 'double', 6)).toEqual(['Host', 12]);
  expect(await main.ipc.invoke('Host', 'who')).toBe(main.id);
});

test('a listener can reply, and a broadcast reaches every window and the host', async () => {
  const { call, main, router } = setUp();
  call.ipc.on('hello', (sender) => sender.reply('news', 'hello yourself'));
  const heard = [main.ipc, call.ipc, router.host].map((ipc) => listen(ipc));
  main.ipc.send('Call', 'hello');
  await arrived(main.ipc, call.ipc);
  main.ipc.broadcast('news', 'to all');
  await arrived(main.ipc, call.ipc);
  await arrived(main.ipc, main.ipc);
  expect(heard).toEqual([['hello yourself', 'to all'], ['to all'], ['to all']]);
});

test('a failure arrives as what it was', async () => {
  const { call, main } = setUp();
  call.ipc.handle('throws', () => {
    throw RejectionReason.from('busy', { titleKey: 'call.failed', titleArgs: ['12'] });
  });
  call.ipc.handle('rejects', () => Promise.reject(new TypeError('late')));
  call.ipc.handle('cannot be copied', () => () => 1);

  const reason = await main.ipc.invoke('Call', 'throws').catch((error) => error);
  expect(RejectionReason.isRejectionReason(reason)).toBe(true);
  expect(reason).toMatchObject({ titleKey: 'call.failed', titleArgs: ['12'], reasonStr: 'busy' });
  await expect(main.ipc.invoke('Call', 'rejects')).rejects.toThrow('late');
  await expect(main.ipc.invoke('Call', 'cannot be copied')).rejects.toContain('could not be cloned');
});

test('a value that cannot be copied fails alone', async () => {
  const { call, main } = setUp();
  call.ipc.handle('echo', (_sender, value: unknown) => value);
  const outcomes = await Promise.allSettled([
    main.ipc.invoke('Call', 'echo', 1),
    main.ipc.invoke('Call', 'echo', () => 2),
    main.ipc.invoke('Call', 'echo', 3),
  ]);
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
});

test('a window gets what was sent before its page came, in order, but no earlier broadcast', async () => {
  const { main, router } = setUp();
  const late = host.open('Tq', { page: false });
  for (const number of [1, 2]) main.ipc.send(late.id, 'news', number);
  main.ipc.broadcast('news', 'missed');
  await arrived(main.ipc, router.host);

  late.reload();
  const heard = listen(late.ipc);
  await late.ipc.onIpcReady.awaitValue(true);
  main.ipc.broadcast('news', 3);
  await arrived(main.ipc, late.ipc);
  expect(heard).toEqual([1, 2, 3]);
});

test('what comes before its listeners waits, and keeps its order over several channels', async () => {
  const { call, main } = setUp();
  main.ipc.send('Call', 'add', 'a');
  const size = main.ipc.invoke('Call', 'size');
  main.ipc.send('Call', 'remove', 'a');
  await arrived(main.ipc, call.ipc);

  const items = new Set<string>();
  call.ipc.on('remove', (_sender, item: string) => items.delete(item));
  call.ipc.handle('size', () => items.size);
  call.ipc.on('add', (_sender, item: string) => items.add(item));
  expect(await size).toBe(1);
  expect(items.size).toBe(0);
});

test('a window that ends fails what it was asked; what waits for its role reaches the next one', async () => {
  const { call, main, router } = setUp();
  call.ipc.handle('dial', () => new Promise(() => {}));
  const open = main.ipc.invoke('Call', 'dial', 1);
  await arrived(main.ipc, call.ipc);
  call.crash();
  await expect(open).rejects.toThrow('has closed');

  const waiting = main.ipc.invoke('Call', 'dial', 2);
  const gone = main.ipc.invoke(call.id, 'dial', 3);
  await arrived(main.ipc, router.host);
  call.close();
  await expect(gone).rejects.toContain('no window');
  await expect(main.ipc.invoke(call.id, 'dial', 4)).rejects.toContain('no window');

  host.open('Call').ipc.handle('dial', (_sender, number: number) => `calling ${number}`);
  expect(await waiting).toBe('calling 2');
});

test('a stream goes on when its window starts anew, and ends with the window that follows it', async () => {
  const { call, main } = setUp();
  const started = vi.fn();
  const stopped = vi.fn();
  const serve = (first: string) =>
    call.ipc.handle('state', (_sender, of: string) => {
      started(of);
      return new Observable((subscriber) => {
        subscriber.next(first);
        return stopped;
      });
    });
  serve('old');
  const heard: unknown[] = [];
  main.ipc.follow('Call', 'state', 'line 1').subscribe((value) => heard.push(value));
  await vi.waitFor(() => expect(heard).toEqual(['old']));

  call.reload();
  serve('new');
  await vi.waitFor(() => expect(heard).toEqual(['old', 'new']));
  expect(started.mock.calls).toEqual([['line 1'], ['line 1']]);

  stopped.mockClear();
  main.close();
  await vi.waitFor(() => expect(stopped).toHaveBeenCalledOnce());
});

test.each(['reload', 'crash', 'close'] as const)(
  'what belongs to a window ends once at its %s',
  async (end) => {
    const { call, main } = setUp();
    const other = host.open('Tq');
    const cleanUp = vi.fn();
    call.ipc.registerOnWindowReset(main.id, cleanUp);
    call.ipc.registerOnWindowReset(other.id, () => expect.fail('This window lives on'));
    call.ipc.registerOnWindowReset(main.id, () => expect.fail('This was removed'))();
    main[end]();
    await vi.waitFor(() => expect(cleanUp).toHaveBeenCalled());
    main.close();
    await arrived(other.ipc, call.ipc);
    expect(cleanUp).toHaveBeenCalledOnce();
  },
);

test('a message to any main window opens one and reaches it once, or fails while nobody is logged in', async () => {
  host = new TestHost();
  const call = host.open('Call');
  const opened = host.open('Tq', { page: false });
  host.openTqWindow = () => opened.id;
  const answer = call.ipc.invoke('AnyTq', 'dial', 12);
  await arrived(call.ipc, host.router.host);
  opened.reload();
  const dial = vi.fn((_sender, number: number) => number);
  opened.ipc.handle('dial', dial);
  expect(await answer).toBe(12);
  expect(dial).toHaveBeenCalledOnce();

  host.openTqWindow = () => undefined;
  await expect(call.ipc.invoke('AnyTq', 'dial', 12)).rejects.toContain('no window');
});
