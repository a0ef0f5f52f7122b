import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DaoQueryResponse } from '#api/contract/entities';
import { Route } from '#api/contract/messages';
import { Address, Person } from '#api/messages/contacts';
import { TeamInfo, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { QuickDialKeySetting, Settings, User } from '#api/messages/users';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { Hotkey } from '#ui/frame/contract/hotkeys';
import type { Call, CallList } from '../contract/call-model';
import { determineNextAvailableKeyCode, getDialTargetKind, type QuickDial } from '../contract/quick-dial';
import { QuickDialNumbers } from './quick-dial-numbers';
import { QuickdialServiceImpl } from './quick-dial-service';

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }));
afterEach(() => void vi.useRealTimers());

const key = (fields: Partial<QuickDial>) => QuickDialKeySetting.of({ displayName: 'Key', ...fields });

it.each<[Partial<QuickDial>, string | undefined]>([
  [{ targetNumber: '12', contactId: 5 }, 'DialTargetNumber'],
  [{ targetNumber: '', contactId: 5, routeId: 6 }, 'DialContact'],
  [{ contactId: 0, routeId: 6 }, 'DialRoute'],
  [{ teamBookingTeamId: 1, forwardCallToTargetNumber: '12' }, 'TeamBooking'],
  [{ forwardCallToTargetNumber: '12' }, 'Forward'],
  [{ silentEmergencyCallSoundFileId: 3 }, 'SilentEmergencyCall'],
  [{ displayName: 'Nothing' }, undefined],
])('the key %j is for %s', (entry, expected) => {
  expect(getDialTargetKind(entry)).toBe(expected);
});

it('offers a key that is free', () => {
  const used = (...keycodes: string[]) =>
    determineNextAvailableKeyCode(keycodes.map((keycode) => ({ keycode })));
  expect([used(), used('alt+shift+1', 'Alt+Shift+3')]).toEqual(['Alt+Shift+1', 'Alt+Shift+2']);
  expect(used(...Array.from({ length: 9 }, (_, index) => `Alt+Shift+${index + 1}`))).toBe('NONE');
});

function setUp() {
  const person = Person.of({ id: 5, personAddress: Address.of({ phone1: ' 0221 12 ' }) });
  const line = Route.of({ id: 6, internalNumber: '', plaintextDestinations: '0171 1\r\n0171 2' });
  const answer = (...full: unknown[]) => vi.fn(async () => DaoQueryResponse.of({ full } as never));
  const [contacts, routes] = [answer(person), answer(line)];
  const onUser = new DataEventDispatcher<User>();
  const actions = new Map<string, () => void>([['F2', () => {}]]);
  const hotkeys = {
    isRegistered: ({ keys }: Hotkey) => actions.has(keys.join().toUpperCase()),
    register: (code: string, action: () => void) => {
      actions.set(code, action);
      return () => void actions.delete(code);
    },
  };
  const said: string[] = [];
  const say = (...lines: ({ key?: string } | undefined)[]) => {
    said.push(lines.map((line) => line?.key).join());
    return '';
  };
  const info = VoipSettingsInfoResponse.of({
    teamInfos: [TeamInfo.of({ teamId: 1, bookedDevices: [151, 152] }), TeamInfo.of({ teamId: 2 })],
  });
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const [dial, updateTeamDevices] = [vi.fn(), vi.fn(async () => {})];
  const forwardCall = vi.fn(async () => true);
  const silentEmergencyCall = vi.fn(async () => {
    throw new Error('refused');
  });
  const service = new QuickdialServiceImpl({
    rights: { onUser },
    hotkeys,
    numbers: new QuickDialNumbers({ query: contacts }, { query: routes }, 60_000),
    initiation: { call: dial },
    calls: {
      ownActiveCalls,
      forwardCall,
      silentEmergencyCall,
      callForwardSettings: new DataEventDispatcher(),
    },
    voipSettings: { voipSettingsInfo: new DataEventDispatcher(info) },
    updates: { updateTeamDevices },
    phones: { toJoin: () => [151, 152], leave: () => {} },
    nameOfTeam: () => 'Sales',
    notifications: {
      publishError: (_reason, title) => say(title),
      publishWarn: (lines) => say(...lines),
      publishInfo: (lines) => say(...lines),
      remove: () => {},
    },
    clock: systemClock,
  });
  const store = (...quickDialKeys: QuickDialKeySetting[]) =>
    onUser.trigger(User.of({ settings: Settings.of({ quickDialKeys }) }));
  const press = (code: string) => actions.get(code)?.();
  /** Just after another call. */
  const talk = (count: number) => {
    const calls = [{ status: 'Closed' } as Call, ...Array(count).fill({} as Call)];
    ownActiveCalls.trigger({ serverTime: 0, localTime: count, calls });
  };
  const keys = () => [...actions.keys()].slice(1);
  return { service, store, press, keys, talk, said, dial, contacts, forwardCall, updateTeamDevices };
}

it('finds the numbers of contacts and lines, and asks for each once', async () => {
  const { service, dial, said, contacts } = setUp();
  await service.triggerQuickdial(key({ contactId: 5, contactNumberType: 'personAddress.phone1' }));
  await service.triggerQuickdial(key({ routeId: 6 }));
  expect(dial.mock.calls).toEqual([['0221 12'], ['0171 1']]);
  await service.triggerQuickdial(key({ contactId: 5, contactNumberType: 'personAddress.phone2' }));
  expect(said).toEqual(['quickdial.noNumber,quickdial.noNumber.contact']);
  expect(contacts).toHaveBeenCalledOnce();

  contacts.mockResolvedValue(new DaoQueryResponse());
  for (const _attempt of [1, 2]) await service.getNumberForQuickdial(key({ contactId: 9 }));
  expect(contacts).toHaveBeenCalledTimes(2);
});

it('forwards the one call there is', async () => {
  const { service, talk, said, forwardCall } = setUp();
  const forward = () => service.triggerQuickdial(key({ forwardCallToTargetNumber: ' 12 ' }));
  await forward();
  for (const count of [2, 1]) {
    talk(count);
    await forward();
  }
  forwardCall.mockResolvedValueOnce(false);
  await forward();
  expect(said).toEqual([
    'quickdial.no-call-to-forward',
    'quickdial.too-many-calls-to-forward',
    'call.forward.success',
    'call.forward.failed',
  ]);
  expect(forwardCall).toHaveBeenCalledWith({}, { number: '12' }, { onBusy: undefined, back: false });
});

it('says so when an emergency call was not placed', async () => {
  const { service, said } = setUp();
  await service.triggerQuickdial(key({ silentEmergencyCallSoundFileId: 3 }));
  expect(said).toEqual(['quickdial.failed']);
});

it('takes the user out of a team with all phones, and back in, once for each press', async () => {
  const { service, said, updateTeamDevices } = setUp();
  const book = async (teamBookingTeamId: number, teamBookingDeviceId?: number) => {
    updateTeamDevices.mockClear();
    const entry = key({ teamBookingTeamId, teamBookingDeviceId });
    await Promise.all([service.triggerQuickdial(entry), service.triggerQuickdial(entry)]);
    vi.advanceTimersByTime(1000);
    return updateTeamDevices.mock.calls;
  };
  const out = [151, 152].map((phone) => [0, phone, 1, false]);
  expect(await book(1)).toEqual(out);
  expect(await book(1, 152)).toEqual(out);
  expect(await book(2)).toEqual([151, 152].map((phone) => [0, phone, 2, true]));
  expect(await book(2, 152)).toEqual([[0, 152, 2, true]]);
  expect(await book(3, 152)).toEqual([]);
  expect(said).toEqual([
    ...Array(2).fill('quickdial.team.out'),
    ...Array(2).fill('quickdial.team.in'),
    'quickdial.team.none',
  ]);
});

it('has a key for each entry that wants one, and takes none from others', () => {
  const { store, press, keys, dial } = setUp();
  const [first, second] = [key({ keycode: 'F1', targetNumber: '12' }), key({ keycode: 'F2' })];
  store(first, second, key({ keycode: 'NONE' }), key({ keycode: 'Shift+Alt' }));
  expect(keys()).toEqual(['F1']);
  store(key({ keycode: 'F1', targetNumber: '13' }), key({ keycode: 'F3' }));
  expect(keys()).toEqual(['F1', 'F3']);
  press('F1');
  expect(keys()).toEqual(['F1', 'F3']);
  return vi.waitFor(() => expect(dial).toHaveBeenCalledWith('13'));
});
