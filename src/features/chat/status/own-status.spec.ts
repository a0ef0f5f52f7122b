import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noStatusMessages, type PresenceStatusMessages } from '#features/people/contract/status-messages';
import { DataEventDispatcher, SettableDataEventDispatcher } from '#foundation/contract/events';
import { StatusAppServiceImpl } from './own-status-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Shows its default until its place has answered. */
class SlowSetting extends SettableDataEventDispatcher<unknown> {
  readonly stored: unknown[] = [];

  constructor(private readonly defaultValue: unknown) {
    super(async (value) => this.stored.push(value), false);
  }

  override get value(): unknown {
    return this.triggered ? super.value : this.defaultValue;
  }

  async update(change: (stored: unknown) => unknown): Promise<void> {
    await this.set(change(this.value));
  }

  destroy(): void {}
}

function serviceWith(setOwnPresenceStatus: (status: unknown) => Promise<void> = async () => {}) {
  const settings = new Map<string, SlowSetting>();
  const dataEvent = ({ key, defaultValue }: { key: string; defaultValue: unknown }) => {
    settings.set(key, new SlowSetting(defaultValue));
    return settings.get(key);
  };
  const service = new StatusAppServiceImpl({
    store: { dataEvent } as never,
    chat: { setOwnPresenceStatus, overrideOwnPresenceStatus: async () => {} },
    login: { user: new DataEventDispatcher({ userChatId: 'anna@x.example' }) },
    notifications: { publishError: () => undefined },
    sends: true,
  });
  return { service, setting: settings.get('chatStatus')! };
}

it.each<[string, PresenceStatusMessages | undefined, readonly PresenceStatusMessages[]]>([
  ['keeps what was chosen', { ...noStatusMessages, status: 'Away', msgAway: 'Beim Zahnarzt' }, []],
  ['hides who is offline on purpose', noStatusMessages, []],
  ['makes available who has never chosen', undefined, [{ ...noStatusMessages, status: 'Online' }]],
])('%s, however long the server takes to tell it', async (_, chosen, expected) => {
  const { service, setting } = serviceWith();
  await vi.advanceTimersByTimeAsync(9000);
  expect(setting.stored).toEqual([]);
  setting.trigger(chosen ?? setting.value);
  await vi.advanceTimersByTimeAsync(9000);
  expect(setting.stored).toEqual(expected);
  expect(service.chatStatus.value).toEqual(chosen);
  service.destroy();
});

it('tells the others a status once, and again after it was refused', async () => {
  const told = vi.fn(async (_: unknown) => {});
  const { service, setting } = serviceWith(told);
  const chosen = { ...noStatusMessages, status: 'Online', msgOnline: 'Im Lager' };
  const choose = async (status: unknown) => {
    setting.trigger(status);
    await vi.advanceTimersByTimeAsync(0);
  };
  await choose(chosen);
  await choose({ ...chosen, msgAway: 'Beim Essen' });
  expect(told).toHaveBeenCalledTimes(1);

  told.mockRejectedValueOnce('No connection');
  await choose({ ...chosen, status: 'Away', msgAway: 'Beim Essen' });
  await choose({ ...chosen, status: 'Away', msgAway: 'Beim Essen', msgOnline: '' });
  expect(told.mock.calls.map(([status]) => status)).toMatchObject([
    { status: 'Online', message: 'Im Lager' },
    { status: 'Away', message: 'Beim Essen' },
    { status: 'Away', message: 'Beim Essen' },
  ]);
  service.destroy();
});

it.each([
  ['is put over the one before it', 'Tor 2', ['fulfilled', 'fulfilled']],
  ['takes the place of nothing that another device has stored since', 'Tor 3', ['rejected', 'rejected']],
])('what was chosen without a line %s', async (_, stored, expected) => {
  const { service, setting } = serviceWith();
  const chosen = (msgOnline: string) => ({ ...noStatusMessages, status: 'Online' as const, msgOnline });
  setting.trigger(chosen('Tor 1'));
  const { promise: line, resolve: comeBack } = Promise.withResolvers<void>();
  const update = setting.update.bind(setting);
  setting.update = (change) => line.then(() => update(change));
  const choices = ['Tor 2', 'Tor 2a'].map((words) => service.setChatStatusInternal(chosen(words)));
  setting.trigger(chosen(stored));
  comeBack();
  expect((await Promise.allSettled(choices)).map(({ status }) => status)).toEqual(expected);
  service.destroy();
});
