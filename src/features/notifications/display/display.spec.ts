// @vitest-environment node
import { describe, expect, it, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import type { Forward } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher, SettableDataEventDispatcher } from '#foundation/contract/events';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import type { OsNotificationMode } from '#host/contract/os-integration';
import type { AppNotification, NotificationType } from '#ui/frame/contract/notification';
import { type Card, cardsOf, withHeld } from '../area/cards';
import { NotificationSettingsServiceImpl } from '../settings/notification-settings-service';
import { NotificationDisplayServiceImpl } from './notification-display';
import { getCallsToDisplay, getNotificationsToDisplay } from './selection';
import { allWishes, externalWishes } from './wishes';

const notification = (id: string, notificationType: NotificationType = 'Info'): AppNotification => ({
  id,
  notificationType,
  createdMs: 1,
  subMessages: [],
  buttons: [],
});

const hostOf = (...modes: OsNotificationMode[]) => ({
  externalAppConfigParsed: new DataEventDispatcher<ExternalAppConfig>({}),
  availableOsNotificationModes: new DataEventDispatcher<readonly OsNotificationMode[]>(modes),
  osNotificationMode: new SettableDataEventDispatcher<OsNotificationMode>(),
});

function createSettings(host = hostOf()) {
  const { store } = createTestStore();
  return new NotificationSettingsServiceImpl({ store, clock: systemClock, host, tellsHost: true });
}

it('shows the latest, but nothing goes before a question that waits', () => {
  const question = { ...notification('question'), buttons: [{ message: 'Yes' }] };
  const list = [question, ...['a', 'b', 'c'].map((id) => notification(id))];
  const shown = (max: number) => getNotificationsToDisplay(list, max).map(({ id }) => id);
  expect([shown(4), shown(2), shown(0)]).toEqual([['question', 'a', 'b', 'c'], ['question', 'c'], []]);
});

it('goes on showing the talk at this computer to whoever sees it nowhere else, and for a moment when it has ended', () => {
  const talk = { status: 'Open', personalCallDirection: 'Target', calls: [], callee: { me: true } };
  const call = (callId: string, more: Partial<Call> = {}) => ({ ...talk, callId, ...more }) as Call;
  const over = { status: 'Closed', onThisDevice: true } as const;
  const ended = [
    ...['talk', 'declined', 'unseen'].map((callId) => call(callId, over)),
    call('missed', { ...over, closeReason: 'RemoteHangup' }),
  ];
  const here = ['here', 'waiting'].map((callId) => call(callId, { onThisDevice: true }));
  const calls = [...here, call('at the desk phone'), call('back'), ...ended];
  const ringing = (callId: string) => call(callId, { status: 'Connecting' });
  const before = [call('talk'), ringing('declined'), ringing('missed')];
  const viewer = { personId: 1, groupIds: new Set<number>() };
  const shown = (talks: boolean | 'OnceShown', more: readonly Call[] = []) =>
    getCallsToDisplay(calls, { calls: 'Incoming', talks }, viewer, ['back'], [...before, ...more]).map(
      ({ callId }) => callId,
    );
  const withTalk = ['here', 'waiting', 'back', 'talk', 'missed'];
  expect([shown(false), shown('OnceShown')]).toEqual([withTalk.slice(2, 4), withTalk.slice(2, 4)]);
  expect([shown(true), shown('OnceShown', [ringing('here')])]).toEqual([withTalk, withTalk]);
});

it('follows the wishes of the user, the administrators and the system', async () => {
  const host = hostOf();
  const settings = createSettings(host);
  const osDnd = new DataEventDispatcher(false);
  const display = new NotificationDisplayServiceImpl({
    calls: new DataEventDispatcher<CallList>({ serverTime: 0, localTime: 0, calls: [] }),
    forwards: new DataEventDispatcher<readonly Forward[]>([]),
    notifications: new DataEventDispatcher([
      notification('chat', 'ChatMessage'),
      notification('online', 'ChatOnline'),
      notification('error', 'Error'),
    ]),
    viewer: () => ({ personId: 1, groupIds: new Set() }),
    wishes: () => externalWishes(settings, !!osDnd.value),
    wishesChange: [...allWishes(settings), osDnd],
  });
  const shown = () => display.onChange.value?.notifications.map(({ id }) => id);
  expect(shown()).toEqual(['chat', 'error']);
  await settings.externalChatEnabled.set(false);
  expect(shown()).toEqual(['error']);
  osDnd.trigger(true);
  expect(shown()).toEqual([]);
  await settings.notificationsDuringOsDnd.set(true);
  expect(shown()).toEqual(['error']);
  await settings.externalNotifications.set(false);
  expect(shown()).toEqual([]);
  host.externalAppConfigParsed.trigger({ callNotification: 'Incoming' });
  expect(shown()).toEqual(['error']);
  host.externalAppConfigParsed.trigger({ callNotification: 'None' });
  expect(shown()).toEqual([]);
  host.externalAppConfigParsed.trigger({ callNotification: 'incoming' as 'Incoming' });
  expect(settings.forcedCallNotifications.value).toBeUndefined();
});

it('keeps a place on a screen that is away for a moment only', async () => {
  vi.useFakeTimers();
  const second = 'NotificationWindowSecondaryScreenTopLeft';
  const first = 'NotificationWindowMainScreenTopRight';
  const host = hostOf(first, second);
  const settings = createSettings(host);
  await settings.externalNotificationMode.set(second);
  const without = async (msecs: number) => {
    host.availableOsNotificationModes.trigger([first]);
    await vi.advanceTimersByTimeAsync(msecs);
    const mode = settings.externalNotificationMode.value;
    host.availableOsNotificationModes.trigger([first, second]);
    return mode;
  };
  expect([await without(14_000), await without(15_000)]).toEqual([second, first]);
  settings.destroy();
  vi.useRealTimers();
});

describe('cards', () => {
  const message = (number: number, sender: string, roomJid?: string) => ({
    ...notification(`${sender}${number}`, 'ChatMessage'),
    chatInfo: { timestamp: 0, groupChat: !!roomJid, isReaction: false, presenceJid: sender, roomJid },
  });
  const texts = (cards: readonly Card[]) =>
    cards.map(({ earlier, latest }) => [...earlier, latest].map(({ id }) => id).join());

  it('hold the messages that somebody writes in a row', () => {
    const all = [message(1, 'jonas'), message(2, 'lena'), message(3, 'jonas'), message(4, 'jonas', 'team')];
    expect(texts(cardsOf(all))).toEqual(['jonas4', 'jonas1,jonas3', 'lena2']);
  });

  it('keep their places and what they say while somebody is at them', () => {
    const [lena, jonas, ruth] = [message(1, 'lena'), message(2, 'jonas'), message(3, 'ruth')];
    const held = cardsOf([lena, jonas, ruth]).slice(0, 2);
    const present = [lena, message(4, 'jonas'), message(5, 'paul')];
    expect(texts(withHeld(present, held))).toEqual(['ruth3', 'jonas2,jonas4', 'paul5', 'lena1']);
  });

  it('stay with an answer that is not sent yet, in their order', () => {
    const answered = cardsOf([message(1, 'lena'), message(2, 'ruth')]);
    expect(texts(withHeld([message(3, 'jonas')], [], answered))).toEqual(['jonas3', 'ruth2', 'lena1']);
  });

  it('no longer say what was deleted for everybody', () => {
    const deleted = { ...message(1, 'lena'), message: { msg: 'Secret' } };
    deleted.chatInfo = { ...deleted.chatInfo, stableId: 'gone' } as never;
    const [card] = withHeld([], [], cardsOf([deleted]), new Set(['gone']));
    expect(card?.latest).toMatchObject({ id: 'lena1', message: { key: 'app.notification.chat.deleted' } });
  });

  it('go with the question that they asked, and with the step that they told of', () => {
    const question = { ...notification('question', 'Mfa'), buttons: [{ message: 'Yes' }] };
    const held = cardsOf([notification('error'), question, notification('50 %', 'DownloadInfo')]);
    expect(texts(withHeld([notification('100 %', 'DownloadInfo')], held))).toEqual(['error', '100 %']);
  });
});
