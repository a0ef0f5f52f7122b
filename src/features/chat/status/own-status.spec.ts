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

  destroy(): void {}
}

it.each<[string, PresenceStatusMessages, readonly PresenceStatusMessages[]]>([
  ['keeps what was chosen', { ...noStatusMessages, status: 'Away', msgAway: 'Beim Zahnarzt' }, []],
  ['makes available who has never chosen', noStatusMessages, [{ ...noStatusMessages, status: 'Online' }]],
])('%s, however long the server takes to tell it', async (_, chosen, expected) => {
  const settings = new Map<string, SlowSetting>();
  const dataEvent = ({ key, defaultValue }: { key: string; defaultValue: unknown }) => {
    settings.set(key, new SlowSetting(defaultValue));
    return settings.get(key);
  };
  const service = new StatusAppServiceImpl({
    store: { dataEvent } as never,
    chat: { setOwnPresenceStatus: async () => {}, overrideOwnPresenceStatus: async () => {} },
    login: { user: new DataEventDispatcher({ userChatId: 'anna@x.example' }) },
    notifications: { publishError: () => undefined },
    sends: true,
  });
  const setting = settings.get('chatStatus')!;
  await vi.advanceTimersByTimeAsync(9000);
  expect(setting.stored).toEqual([]);
  setting.trigger(chosen);
  await vi.advanceTimersByTimeAsync(9000);
  expect(setting.stored).toEqual(expected);
  service.destroy();
});
