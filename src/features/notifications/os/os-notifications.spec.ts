// @vitest-environment node
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { MediaAccess } from '#host/contract/os-integration';
import type { OsNotification, OsNotificationButtonPress } from '#host/contract/os-notifications';
import type { AppNotification, NotificationType } from '#ui/frame/contract/notification';
import { type EntrySurroundings, toOsNotification } from './entry';
import { OpenNotifications } from './open-notifications';

function createSystem() {
  const open = new Map<string, OsNotification>();
  return {
    open,
    onNotificationClose: new EventDispatcher<string>(),
    onNotificationClick: new EventDispatcher<string>(),
    onNotificationButtonPressed: new EventDispatcher<OsNotificationButtonPress>(),
    onOperatingSystemPermission: new DataEventDispatcher<MediaAccess>('Granted'),
    requestPermission: async (): Promise<MediaAccess> => 'Granted',
    openNotification: vi.fn(async (shown: OsNotification) => !!open.set(shown.id, shown)),
    closeNotification: vi.fn((id: string) => void open.delete(id)),
  };
}

it('opens each wanted notification once, and closes what nobody wants any more', async () => {
  const system = createSystem();
  const notifications = new OpenNotifications(system);
  const run = vi.fn();
  const want = (...keys: string[]) =>
    notifications.displayNotifications(
      keys.map((key) => ({
        key,
        make: async () => ({ title: key, body: 'text', buttons: [{ label: 'Yes', run }], onClick: run }),
      })),
    );
  await want('a', 'b');
  await want('b', 'c');
  expect([...system.open.keys()]).toEqual(['b', 'c']);
  expect(system.open.get('b')?.buttons).toEqual(['Yes']);

  system.onNotificationButtonPressed.trigger({ id: 'b', index: 0 });
  system.onNotificationClick.trigger('b');
  expect(run).toHaveBeenCalledOnce();
  await want('b', 'c');
  expect(system.openNotification).toHaveBeenCalledTimes(3);

  system.openNotification.mockResolvedValueOnce(false);
  await want('refused');
  await want('refused');
  expect(system.openNotification).toHaveBeenCalledTimes(5);
});

const around = {
  texts: { getTranslation: (key: string) => key },
  notifications: { triggerButtonByIndex: vi.fn(), remove: vi.fn() },
  openConversation: vi.fn(),
} as unknown as EntrySurroundings;

const notification = (notificationType: NotificationType, more: Partial<AppNotification> = {}) => ({
  id: '1',
  notificationType,
  createdMs: 1,
  subMessages: [],
  buttons: [{ messageKey: 'yes' }, { messageKey: 'no' }],
  ...more,
});
const inRoom = {
  timestamp: 1,
  groupChat: true,
  roomJid: 'team@rooms.example',
  roomName: 'Team',
  presenceDisplayName: 'Jonas',
  isReaction: false,
};

it.each([
  ['ConfirmLogout', { message: { key: 'quit' }, subMessages: [{ msg: 'A call' }] }, ['quit', 'A call', 2]],
  // Systems refuse notifications without a text.
  ['Error', { message: { msg: 'Failed' } }, ['os.notification.title', 'Failed', 2]],
  ['AutoUpdateDownloaded', { message: { msg: 'Ready' }, subMessages: [{ msg: 'Now' }] }, ['Ready', 'Now', 1]],
  ['ChatMessage', { message: { msg: 'Hi' }, chatInfo: inRoom, buttons: [] }, ['Team ← Jonas', 'Hi', 0]],
  ['AutoUpdateProgress', { message: { msg: '5 %' } }, undefined],
] as const)('%s is shown in the words of the system', async (type, more, expected) => {
  const shown = await toOsNotification(notification(type, more), around);
  expect(shown && [shown.title, shown.body, shown.buttons?.length]).toEqual(expected);
});
