import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ActiveCallsListResponse, CallParticipant } from '#api/messages/active-calls';
import { CallParty } from '#api/messages/call-signals';
import type { Call } from '../contract/call-model';
import { leg, me, now, openLeg, ownPhone, serverCall, setUpCalls } from '../testing';
import { updateCalls } from './pvx-active-calls-service';
import { ringingState } from './ringing';

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

const brief = ({ callId, state, closeReason }: Call) => [callId, state, closeReason].join(' ').trim();

function setUp() {
  const calls = setUpCalls();
  const { control } = calls;
  const shown = (name: 'ownActiveCalls' | 'ownGroupCalls' | 'anyCalls' = 'ownActiveCalls') =>
    control[name].value?.calls.map(brief);
  return { ...calls, shown };
}

describe('a call', () => {
  it('is one call, whoever tells of it first', () => {
    const { control, legs, push, shown } = setUp();
    legs.trigger([leg()]);
    expect(shown()).toEqual(['17_0 Ringing']);
    push(serverCall());
    legs.trigger([openLeg()]);
    push(serverCall({ status: 'Open', openTime: now }));
    expect(shown()).toEqual(['17_0 Open']);
    expect(control.currentWebRtcCall.value?.callee?.me).toBe(true);
  });

  it('is on hold also when another device of the user holds it', () => {
    const { push, shown } = setUp();
    push(serverCall({ status: 'Open', onHold: true }));
    expect(shown()).toEqual(['17_0 Hold']);
  });

  it('is not listed before the other side is known', () => {
    const { legs, shown } = setUp();
    legs.trigger([leg({ callId: '', local: undefined, outbound: true })]);
    expect(shown()).toEqual([]);
  });

  it('goes at once when the user hangs up, stays for a moment as ended, and leaves by itself', () => {
    const { control, legs, push, shown } = setUp();
    legs.trigger([openLeg()]);
    push(serverCall({ status: 'Open' }));
    vi.advanceTimersByTime(1000);
    const ended = openLeg({ terminated: true, terminatedTime: Date.now(), terminatedReason: 'LocalHangup' });
    legs.trigger([ended]);
    expect(shown()).toEqual(['17_0 Ended LocalHangup']);
    push(serverCall({ status: 'Closed', callClosedReason: 'Ended', endTime: Date.now() }));
    push();
    expect(shown()).toEqual(['17_0 Ended LocalHangup']);

    vi.advanceTimersByTime(4999);
    expect(shown()).toHaveLength(1);
    vi.advanceTimersByTime(1);
    expect([shown(), shown('ownGroupCalls')]).toEqual([[], []]);
    expect(vi.getTimerCount()).toBe(0);
    control.destroy();
  });

  it('goes on at another device that took it, though the server said so before it ended here', () => {
    const { control, legs, push, shown } = setUp();
    legs.trigger([openLeg()]);
    push(serverCall({ status: 'Open' }));
    vi.advanceTimersByTime(1000);
    legs.trigger([
      openLeg({ terminated: true, terminatedTime: Date.now(), terminatedReason: 'OtherHangup' }),
    ]);
    expect(shown()).toEqual(['17_0 Open']);
    expect(control.ownActiveCalls.value?.calls[0]?.onThisDevice).toBe(false);
  });

  it.each([
    ['that the user placed is shown, though it was over at once', true, ['17_0 Ended Busy']],
    ['that only tried to ring is not', false, []],
  ])('%s', (_name, outbound, expected) => {
    const { legs, shown } = setUp();
    legs.trigger([leg({ outbound, terminated: true, terminatedTime: now, terminatedReason: 'Busy' })]);
    expect(shown()).toEqual(expected);
  });

  it('that the user placed is shown also when the server tells of it only after it was refused', () => {
    const { push, shown } = setUp();
    const [bert, anna] = serverCall().participants ?? [];
    const participants = [
      CallParticipant.of({ ...anna, caller: true }),
      CallParticipant.of({ ...bert, caller: false }),
    ];
    push(serverCall({ status: 'Closed', callClosedReason: 'Busy', endTime: now, participants }));
    expect(shown()).toEqual(['17_0 Ended Busy']);
  });

  it('that goes on with somebody else, and under another number, is shown once', () => {
    const { control, lists, push } = setUpCalls();
    push(serverCall({ status: 'Open' }));
    const updated = [serverCall({ callId: '18_0', otherCallids: ['17_0'], status: 'Open' })];
    lists.own.next(ActiveCallsListResponse.of({ serverTime: now, updated, removedCallIds: ['17_0'] }));
    expect(control.ownActiveCalls.value?.calls.map(({ callId, state }) => [callId, state])).toEqual([
      ['18_0', 'Open'],
    ]);
  });

  it('that a colleague took stays in the list of the group only', () => {
    const { push, shown } = setUp();
    push(serverCall());
    push(serverCall({ status: 'Open' }, { personIds: [11, 14], activePersonIds: [14] }));
    expect([shown(), shown('ownGroupCalls')]).toEqual([['17_0 Ended'], ['17_0 Open']]);
    vi.advanceTimersByTime(5000);
    push(serverCall({ status: 'Closed', callClosedReason: 'Ended' }, { personIds: [11, 14] }));
    expect(shown()).toEqual([]);
  });

  it.each([
    ['rings', leg(), true],
    ['is silent', openLeg(), true],
    ['is still heard', openLeg({ dataChannelOpen: true }), false],
  ])('that %s ends when a new server does not know it: %s', async (_name, mine, ends) => {
    const { controller, legs, push } = setUp();
    legs.trigger([mine]);
    push(serverCall());
    push();
    push(serverCall());
    vi.advanceTimersByTime(10_000);
    expect(controller.hangup).not.toHaveBeenCalled();
    push();
    vi.advanceTimersByTime(10_000);
    expect(controller.hangup).toHaveBeenCalledTimes(ends ? 1 : 0);
    legs.trigger([{ ...mine, dataChannelOpen: false }]);
    expect(controller.hangup).toHaveBeenLastCalledWith(1, expect.any(String));
  });

  it('that rang elsewhere keeps its caller, though this client dialled to get it', () => {
    const { control, legs, push } = setUp();
    const service = CallParty.of({ personId: 12, preferredDisplayName: 'Bert' });
    legs.trigger([openLeg({ outbound: true, remote: service })]);
    push(serverCall({ status: 'Open' }));
    expect(control.ownActiveCalls.value?.calls[0]).toMatchObject({
      caller: { me: false, displayPersonId: 12 },
      callee: { me: true, displayPersonId: me.personId },
    });
  });

  it('that is picked up again is found by its live leg', () => {
    const { control, legs } = setUp();
    const former = leg({ terminated: true, terminatedTime: now, terminatedReason: 'OtherHangup' });
    legs.trigger([former, leg({ webrtcCallId: 2 }), leg({ webrtcCallId: 3, callScreenCallId: 'native' })]);
    expect(control.ownActiveCalls.value?.calls).toMatchObject([
      { callId: '17_0', webrtcCallId: 3, state: 'Ringing' },
    ]);
  });
});

describe('the list of all calls', () => {
  it('is asked for only while somebody looks, and keeps nothing afterwards', () => {
    const { control, lists } = setUp();
    expect(lists.all.observed).toBe(false);
    const stop = control.allCalls.on(() => {});
    lists.all.next(ActiveCallsListResponse.of({ serverTime: now, full: [serverCall()] }));
    expect(control.allCalls.value?.calls).toHaveLength(1);
    lists.all.next(ActiveCallsListResponse.of({ serverTime: now, removedCallIds: ['17_0'] }));
    stop();
    expect([lists.all.observed, control.allCalls.value?.calls]).toEqual([false, []]);
  });

  it('tells whoever looks again that there are none', () => {
    const { control, lists } = setUp();
    const tellNone = () => lists.all.next(ActiveCallsListResponse.of({ serverTime: now, full: [] }));
    const look = () => control.allCalls.on(() => {});
    const stop = look();
    tellNone();
    stop();
    look();
    tellNone();
    vi.advanceTimersByTime(1000);
    expect(control.allCalls.value?.serverTime).toBe(now);
  });

  it('tells how long a call has run, also when the news of it had to wait for a line', () => {
    const { control, lists } = setUp();
    control.allCalls.on(() => {});
    const tell = (...full: ReturnType<typeof serverCall>[]) =>
      lists.all.next(ActiveCallsListResponse.of({ serverTime: now, full }));
    tell();
    vi.advanceTimersByTime(8000);
    tell(serverCall({ status: 'Open', openTime: now }));
    vi.advanceTimersByTime(1000);
    expect(control.allCalls.value?.calls[0]?.openClientTime).toBe(now);
  });

  it('makes anew only the calls that look different', () => {
    const { control, lists, legs, push } = setUp();
    control.allCalls.on(() => {});
    const first = () => control.allCalls.value!.calls[0]!;
    const tell = (fields: Partial<ActiveCallsListResponse>) => {
      lists.all.next(ActiveCallsListResponse.of({ serverTime: Date.now(), ...fields }));
      vi.advanceTimersByTime(1000);
    };
    tell({ full: [serverCall(), serverCall({ callId: '18_0' })] });
    const before = first();
    tell({ updated: [serverCall({ callId: '18_0', status: 'Open' })] });
    expect(control.allCalls.value?.calls.map(brief)).toEqual(['17_0 Ringing', '18_0 Open']);
    expect(first()).toBe(before);

    for (const here of [true, false]) {
      legs.trigger(here ? [leg()] : []);
      tell({});
      expect(first().onThisDevice).toBe(here);
    }
    push(serverCall());
    control.silence(first());
    expect(first().silenced).toBe(true);
  });

  it('is watched for single lines', () => {
    const { control, lists } = setUp();
    const seen: number[] = [];
    const watching = control.monitorCalls([1012], false).subscribe(({ calls }) => seen.push(calls.length));
    const other = serverCall({ callId: '18_0', participants: [] });
    lists.all.next(ActiveCallsListResponse.of({ serverTime: now, full: [serverCall(), other] }));
    watching.unsubscribe();
    expect([seen.at(-1), lists.all.observed]).toEqual([1, false]);
    control
      .monitorCalls([], false)
      .subscribe({ error: (error) => expect(error.message).toMatch('No route') });
    expect.assertions(2);
  });

  it('tells how the media of one call are doing, for as long as there are any', () => {
    const { control, controller, push } = setUp();
    push(serverCall());
    const heard: string[] = [];
    const listen = (callId: string) =>
      control.observeCallStatistics(callId, 1000).subscribe({
        next: (sample) => heard.push(`${callId} ${sample.timestampInFractionalMsecSinceEpoch}`),
        complete: () => heard.push(`${callId} over`),
      });
    listen('17_0');
    listen('9_0');
    controller.onCallStats.trigger({ callId: '17_0', timestampInFractionalMsecSinceEpoch: 1 } as never);
    vi.advanceTimersByTime(1000);
    expect(heard).toEqual(['17_0 1', '9_0 over']);
  });

  it('joins the others, each call once and as the newest tells it', () => {
    const { control, lists, push, shown } = setUp();
    control.allCalls.on(() => {});
    control.anyCalls.on(() => {});
    lists.all.next(
      ActiveCallsListResponse.of({ serverTime: now, full: [serverCall(), serverCall({ callId: '9_0' })] }),
    );
    vi.advanceTimersByTime(10);
    push(serverCall({ status: 'Open' }));
    expect(shown('anyCalls')).toEqual(['17_0 Open', '9_0 Ringing']);
  });
});

it('takes the changes of the server in their places', () => {
  const [a, b, c] = ['a', 'b', 'c'].map((callId) => serverCall({ callId })) as [never, never, never];
  const opened = serverCall({ callId: 'a', status: 'Open' });
  expect(updateCalls([a, b], { updated: [opened, c], removedCallIds: ['b'] } as never)).toEqual([opened, c]);
});

describe('ringing', () => {
  it('is heard here or at the desk phone, until the user wants it silent', async () => {
    const { control, legs, push, surroundings } = setUp();
    const { tones } = surroundings.ringing;
    push(serverCall());
    expect([control.ringingNonWebRtc.value, control.ringingWebRtc.value]).toEqual([true, false]);
    expect(tones.playRingTonePhone).toHaveBeenLastCalledWith([
      expect.objectContaining({ callerContactId: 12, ringingDeviceIds: [151], ringingRouteId: 1001 }),
    ]);
    legs.trigger([leg()]);
    expect([control.ringingNonWebRtc.value, control.ringingWebRtc.value]).toEqual([false, true]);
    await control.silence(control.ownActiveCalls.value!.calls[0]!);
    expect([control.silencedWebRtc.value, control.ringingWebRtc.value]).toEqual([true, false]);
    expect(tones.stopRingToneWebRtc).toHaveBeenCalled();
    expect(await control.acceptRinging('headset')).toBe(true);
  });

  it('stops before the call that was answered could be heard as a second one', () => {
    const { legs, surroundings } = setUp();
    const { setCallOpen, stopRingToneWebRtc } = surroundings.ringing.tones;
    legs.trigger([leg()]);
    legs.trigger([leg({ localOpenTime: 1 })]);
    expect(setCallOpen).toHaveBeenLastCalledWith(true);
    const [stopped, opened] = [stopRingToneWebRtc, setCallOpen].map(
      (each) => vi.mocked(each).mock.invocationCallOrder.at(-1)!,
    );
    expect(stopped).toBeLessThan(opened!);
  });

  it('goes on here after this window had to begin anew', async () => {
    const { control, push, controller } = setUp();
    push(serverCall({}, { activeDeviceIds: [ownPhone.id] }));
    expect([control.ringingNonWebRtc.value, control.ringingWebRtc.value]).toEqual([false, true]);
    expect(await control.acceptRinging('headset')).toBe(true);
    expect(controller.makeCall).toHaveBeenCalledWith(
      expect.anything(),
      expect.objectContaining({ targetNumber: '*80*17' }),
    );
  });

  it('says nothing while a call is answered by itself, or is a call of others', () => {
    const { control, legs } = setUp();
    legs.trigger([leg({ immediateAutoAnswer: true })]);
    const { calls } = control.ownActiveCalls.value!;
    const none = { webRtc: [], phone: [], silenced: false, callToAccept: undefined };
    expect(ringingState(calls, legs.value!, me)).toMatchObject(none);
    expect(ringingState(calls, [leg()], { ...me, personId: 99 })).toMatchObject({ phone: [] });
  });
});
