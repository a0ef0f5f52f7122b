import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { CallActionErrorResponse, CallActionHangupResponse } from '#api/messages/call-action-responses';
import { CallActionHangupRequest } from '#api/messages/call-actions';
import { DataEventDispatcher } from '#foundation/contract/events';
import { errorLines } from '#ui/frame/error-lines';
import type { CallOptions, CallTarget, HangupMode } from '../contract/calls';
import { canDissolveConference } from '../rules/end-conference';
import { deskPhone, leg, now, openLeg, ownPhone, serverCall, setUpCalls } from '../testing';
import { SharedIds } from './shared-calls';

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

const desk = { type: 'Phone', sipPhone: deskPhone } as const;

/** The service with one call, and that call. */
function withCall(
  legs: Parameters<typeof openLeg>[0] | null,
  record = serverCall({ status: 'Open' }),
  settings = {},
) {
  const calls = setUpCalls(settings);
  if (legs) calls.legs.trigger([record.status === 'Open' ? openLeg(legs) : leg(legs)]);
  calls.push(record);
  return { ...calls, call: calls.control.ownGroupCalls.value!.calls[0]! };
}

describe('dialling', () => {
  it.each<[string, CallTarget, CallOptions, object]>([
    ['a number', { number: '12' }, {}, { targetNumber: '12', type: 'Audio', dialledNumber: '12' }],
    [
      'with a picture and a reason',
      { number: '12' },
      { type: 'Video', justification: 'Order 5' },
      { type: 'Video', callJustification: 'call-justification Order 5' },
    ],
  ])('calls %s from here', async (_name, target, options, expected) => {
    const { control, controller, act } = setUpCalls();
    await control.initiateCall(target, options);
    expect(controller.makeCall).toHaveBeenCalledWith(
      ownPhone,
      expect.objectContaining({ routeId: 1001, ...expected }),
    );
    expect(act).not.toHaveBeenCalled();
  });

  it('leaves it to the server where this client is not the phone', async () => {
    const { control, act, device } = setUpCalls(desk);
    const initiated = vi.fn();
    control.onRemoteCallInitiated.on(initiated);
    await control.initiateCall({ number: '12' });
    expect(act.mock.lastCall![0]).toMatchObject({
      targetNumber: '12',
      dialoutSettings: { dialoutDeviceId: 151 },
    });
    expect(initiated).toHaveBeenCalledOnce();

    await expect(control.initiateCall({ number: '12' }, { device: 'WebRTC' })).rejects.toThrow(
      'WebRTC is not selected',
    );
    device.trigger({ ...device.value!, type: 'WebRTC' });
    await control.initiateCall({ personId: 12 });
    expect(act.mock.lastCall![0]).toMatchObject({ targetPersonId: 12 });
  });

  it('says why there is no phone', async () => {
    const { control } = setUpCalls({ webRtcSelectedPhone: { ...ownPhone, id: 999 } });
    await expect(control.initiateCall({ number: '12' })).rejects.toMatchObject({
      titleKey: 'warn.sipPhone.chosenOffline',
      hideReason: true,
    });
  });

  it('never pretends that help was called', async () => {
    const { control, act } = setUpCalls();
    await expect(control.silentEmergencyCall(0, '110', 0)).rejects.toThrow('without soundfile');
    await expect(control.silentEmergencyCall(3, '', 0)).rejects.toThrow('without target number');
    expect(act).not.toHaveBeenCalled();
    await control.silentEmergencyCall(3, '110', 1002);
    expect(act.mock.lastCall![0]).toMatchObject({
      targetNumber: 'MediaFile3',
      dialoutSettings: { dialoutNumberActive: true, dialoutNumber: '110', activeRouteId: 1002 },
    });
  });
});

describe('ending', () => {
  it.each<[HangupMode | undefined, boolean, boolean, number]>([
    [undefined, true, true, 0],
    ['AllRelatedCalls', true, true, 1],
    ['LocalDeviceOnly', false, false, 0],
    [undefined, false, true, 1],
  ])('a call with mode %s, which is here: %s', async (mode, here, result, requests) => {
    const { control, controller, act, call } = withCall(here ? {} : null);
    expect(await control.hangup(call, 'user', mode)).toBe(result);
    expect(controller.hangup).toHaveBeenCalledTimes(here ? 1 : 0);
    expect(act).toHaveBeenCalledTimes(requests);
  });

  it('declines on this device, and at the server where it rings elsewhere', async () => {
    const { control, act, call } = withCall(null, serverCall());
    act.mockResolvedValueOnce(CallActionErrorResponse.of({ errorMessage: 'gone' }));
    await expect(control.reject(call, 'UserDecline', 'user')).rejects.toThrow(
      'Failed to reject call 17_0: gone',
    );
    expect(act.mock.lastCall![0]).toMatchObject({ callId: '17_0', onlyReject: true });
    expect(await control.hangup({ ...call, callId: '99_0', calls: [] }, 'user')).toBe(true);
  });

  it.each(['accept', 'hangup'] as const)('%s does nothing when the call has just ended', async (action) => {
    const { control, controller, act, call, push } = withCall(null, serverCall());
    push(serverCall({ status: 'Closed', endTime: now }));
    await control[action](call, 'user');
    expect([controller.makeCall.mock.calls, act.mock.calls]).toEqual([[], []]);
  });

  it('leaves a call to the group, from which the user can still take it', async () => {
    const { control, controller, act, call, push } = withCall(null, serverCall());
    push(serverCall({}, { personIds: [11, 14], activePersonIds: [14] }));
    expect(await control.reject(call, 'UserDecline', 'user')).toBe(true);
    expect(act).not.toHaveBeenCalled();
    await control.accept(call, 'user');
    expect(controller.makeCall).toHaveBeenCalledOnce();
  });

  it.each([
    ['the server’s own reason', 'The line is blocked', [{ msg: 'The line is blocked' }]],
    ['nothing when there is none', undefined, []],
  ])('tells people %s', async (_name, errorMessage, lines) => {
    const { control, act, call } = withCall(null);
    act.mockResolvedValueOnce(CallActionErrorResponse.of({ errorMessage }));
    expect(await control.forwardCall(call, { number: '999' }).catch(errorLines)).toEqual(lines);
  });
});

describe('taking a call', () => {
  it.each<[string, () => ReturnType<typeof withCall>, string | undefined, number]>([
    ['that rings here', () => withCall({}, serverCall()), undefined, 0],
    ['that rings at the desk phone', () => withCall(null, serverCall()), '*80*17', 0],
    ['with the desk phone', () => withCall(null, serverCall(), desk), undefined, 1],
  ])('%s', async (_name, start, code, requests) => {
    const { control, controller, act, call } = start();
    await control.accept(call, 'user');
    expect(controller.answerCall).toHaveBeenCalledTimes(code || requests ? 0 : 1);
    if (code) {
      expect(controller.makeCall).toHaveBeenCalledWith(
        ownPhone,
        expect.objectContaining({ targetNumber: code, displayName: 'Bert', dialledNumber: '12' }),
      );
    }
    expect(act).toHaveBeenCalledTimes(requests);
  });

  it('moves an open one to the chosen device', async () => {
    const { control, controller, act, device, call } = withCall(null);
    const doubleClick = [control.moveToDevice(call), control.moveToDevice(call)];
    expect(await Promise.all(doubleClick)).toEqual([true, true]);
    expect(controller.makeCall).toHaveBeenCalledOnce();
    expect(controller.makeCall.mock.lastCall).toMatchObject([ownPhone, { targetNumber: '*898*17' }]);
    device.trigger({ ...device.value!, type: 'Mobile' });
    await control.moveToDevice(call);
    expect(act.mock.lastCall![0]).toMatchObject({
      targetPersonId: 11,
      callForwardSettings: { ignoreDnd: true, actionOnBusy: 'ForceCallWaiting' },
    });
  });

  it('by itself ends with the promise that it would come', async () => {
    const { control, controller, legs } = setUpCalls();
    const missed = control.autoAcceptCallWithWebRtc('17_0', 'Audio', 30_000);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(await missed).toBe(false);
    expect(controller.forgetAutoCallId).toHaveBeenCalledWith('17_0');

    const taken = control.autoAcceptCallWithWebRtc('17_0', 'Video', 30_000);
    legs.trigger([leg()]);
    expect(await taken).toBe(true);
    expect(controller.answerCall).toHaveBeenCalledWith(1, 'Video');
    legs.trigger([openLeg()]);
    expect(await control.autoRejectCallWithWebRtc('17_0', 'DoNotDisturb', 30_000)).toBe(false);
    expect(controller.reject).not.toHaveBeenCalled();
  });
});

describe('media', () => {
  it('silenced from another device can be heard again, and stay silent on their way here', async () => {
    const silenced = serverCall({ status: 'Open', allowDisableSendAudio: true, canSendAudio: false });
    const here = withCall({}, silenced);
    await here.control.unmuteLocal(here.call, 'user');
    expect(here.act.mock.lastCall![0]).toMatchObject({ muteAction: 'EnableSendAudio' });
    const { control, controller, call } = withCall(null, silenced);
    await control.moveToDevice(call);
    expect(controller.makeCall.mock.lastCall).toMatchObject([ownPhone, { muted: true }]);
  });

  it('silenced by others closes the microphone, and opens it again unless the user has decided since', async () => {
    const record = (canSendAudio: boolean) =>
      serverCall({ status: 'Open', allowDisableSendAudio: true, canSendAudio });
    const { call, control, push, surroundings } = withCall({}, record(true));
    // The same once more changes nothing.
    const switched = () =>
      vi
        .mocked(surroundings.userMedia.setLocalMute)
        .mock.calls.splice(0)
        .filter(([, mute], at, all) => mute !== all[at - 1]?.[1]);
    push(record(false));
    push(record(true));
    expect(switched()).toEqual([
      [1, true],
      [1, false],
    ]);
    push(record(false));
    await control.unmuteLocal(call, 'user');
    await control.muteLocal(call, 'user');
    push(record(true));
    expect(switched()).toEqual([
      [1, true],
      [1, false],
      [1, true],
    ]);
  });

  it('silenced as a guest closes the microphone until the server lets him be heard again', async () => {
    const { control, legs, surroundings } = setUpCalls();
    legs.trigger([openLeg()]);
    legs.trigger([openLeg({ silenced: true })]);
    expect(await control.unmuteLocal(control.ownActiveCalls.value!.calls[0]!, 'user')).toBe(false);
    legs.trigger([openLeg()]);
    expect(vi.mocked(surroundings.userMedia.setLocalMute).mock.calls).toEqual([
      [1, true],
      [1, false],
    ]);
  });

  it.each([
    ['ScreenVideo', 'Video'],
    ['Screen', 'Audio'],
    [undefined, 'Audio'],
  ] as const)(
    'come back here without the screen, with a desk phone for other calls: %s',
    async (localMediaType, expected) => {
      const { control, controller, call } = withCall({ localMediaType, localHold: true }, undefined, desk);
      await control.unhold(call);
      expect(controller.resume).toHaveBeenCalledWith(1, expected);
    },
  );

  it('show camera and screen together', async () => {
    const { control, controller, call } = withCall({ localMediaType: 'Screen' });
    expect(await control.enableCamera(call)).toBe(true);
    expect(controller.resume).toHaveBeenCalledWith(1, 'ScreenVideo', expect.anything());
    expect(await control.enableScreenSharing(call)).toBe(false);
    expect(await control.switchScreenSharing(call)).toBe(true);
  });

  it('of another device are switched by the server', async () => {
    const { control, act, surroundings, call } = withCall(null);
    await control.muteLocal(call, 'user');
    expect(act.mock.lastCall![0]).toMatchObject({
      muteAction: 'DisableSendAudio',
      otherEndPointIds: ['e12'],
    });
    expect(surroundings.userMedia.setLocalMute).not.toHaveBeenCalled();
    await expect(control.sendDtmf(call, '1')).rejects.toThrow('not a webrtc call');
  });
});

describe('several calls', () => {
  const open = (callId: string, fields = {}) =>
    serverCall(
      { callId, status: 'Open', myEndpointId: `my${callId}`, myEndpointOpen: true, ...fields },
      { openEndPointIds: [`my${callId}`] },
    );

  it('are connected where the user talks in both', async () => {
    const { control, act, push } = setUpCalls();
    push(open('1'), open('2'), open('3', { myEndpointOpen: false }));
    const [a, b, c] = control.ownActiveCalls.value!.calls as [never, never, never];
    expect(await control.connectCalls(a, b)).toBe(true);
    expect(act.mock.lastCall![0]).toMatchObject({
      callId1: '1',
      endPointId1: 'my1',
      callId2: '2',
      endPointId2: 'my2',
    });
    await expect(control.connectCalls(a, c)).rejects.toThrow('Need open own endpoint');
  });

  it('become a conference, which the user joins with one end point', async () => {
    const { control, act, push, legs } = setUpCalls();
    legs.trigger([openLeg({ callId: '2' })]);
    push(open('1'), open('2'));
    await control.joinAdhocConference(control.ownActiveCalls.value!.calls);
    const request = act.mock.lastCall![0] as never as Record<string, { endPointId: string }[]>;
    expect(request).toMatchObject({ action: 'Join', personalConferenceId: 'adhoc', performForUserId: 1 });
    expect(request.endPoints!.map(({ endPointId }) => endPointId)).toEqual(['e12', 'e12', 'my2']);
    expect(request.terminateEndPoints!.map(({ endPointId }) => endPointId)).toEqual(['my1']);
  });

  it('go on being recorded when the one leaves over whose call that was done', async () => {
    const { control, act, push } = setUpCalls();
    const member = (callId: string, callRecording = false, conferenceId: string | undefined = 'c') =>
      serverCall({ callId, status: 'Open', callRecording }, { conferenceId });
    const asked = () => act.mock.calls.splice(0).map(([request]) => request);
    push(member('1'), member('2'));
    await control.recordStart(control.ownActiveCalls.value!.calls[0]!);
    push(member('1', true), member('2'));
    expect(asked()).toMatchObject([{ callId: '1', enable: true }]);
    push(member('2', false, ''));
    expect(asked()).toMatchObject([{ callId: '2', enable: true }]);
    push(member('2', true), member('3'));
    // Somebody else ends it.
    push(member('2'), member('3'));
    push(member('3'));
    expect(asked()).toEqual([]);
  });

  it('go on one by one when their conference is dissolved', async () => {
    const { control, act, push, legs, controller } = setUpCalls();
    const held = openLeg({ webrtcCallId: 2, callId: '2', localHold: true, currentWebRtcCall: false });
    legs.trigger([openLeg({ callId: '1' }), held]);
    const member = (callId: string) =>
      serverCall({ callId, status: 'Open' }, { conferenceId: 'c', openEndPointIds: [`my${callId}`] });
    push(member('1'));
    expect(canDissolveConference('c', control.ownActiveCalls.value!.calls)).toBe(false);
    push(member('1'), member('2'));
    expect(canDissolveConference('c', control.ownActiveCalls.value!.calls)).toBe(true);
    await control.dissolveConference('c');
    expect(act.mock.lastCall![0]).toMatchObject({
      action: 'Leave',
      existingConferenceId: 'c',
      endPoints: [{ endPointId: 'my1' }, { endPointId: 'my2' }],
    });
    expect(controller.hold.mock.calls).toEqual([[1]]);

    // Nobody but the others in it is at the far end of this one.
    const toRoom = member('3');
    toRoom.participants![0]!.conferenceDevice = true;
    push(member('1'), toRoom);
    await control.dissolveConference('c');
    expect(act.mock.lastCall![0]).toMatchObject({ endPoints: [{ endPointId: 'my1' }] });
  });

  it('of two conferences stay two', async () => {
    const { control, act, push } = setUpCalls();
    push(
      ...['a', 'b'].map((conferenceId) =>
        serverCall({ callId: conferenceId, status: 'Open' }, { conferenceId }),
      ),
    );
    expect(await control.joinAdhocConference(control.ownActiveCalls.value!.calls)).toBe(false);
    expect(act).not.toHaveBeenCalled();
  });

  it('lose a member only when the server agrees', async () => {
    const { control, act, lists } = setUpCalls();
    control.allCalls.on(() => {});
    const member = serverCall({ status: 'Open' }, { conferenceId: 'c', displayPersonId: 11 });
    lists.all.next({ serverTime: now, full: [member] } as never);
    act.mockResolvedValueOnce(CallActionHangupResponse.of({ initiated: false }));
    expect(await control.removeParticipantFromConference('c', 11)).toBe(false);
    expect(await control.removeParticipantFromConference('c', 11)).toBe(true);
    expect(await control.removeParticipantFromConference('c', 12)).toBe(false);
  });
});

describe('a person with several calls', () => {
  const open = (callId: string, conferenceId?: string, fields = {}) =>
    serverCall(
      { callId, status: 'Open', myEndpointOpen: true, myEndpointDeviceId: 151, openTime: now, ...fields },
      { conferenceId, openEndPointIds: [`my${callId}`] },
    );
  const talk = (callId: string) => openLeg({ webrtcCallId: Number(callId), callId });
  const held = (callId: string) =>
    openLeg({ webrtcCallId: Number(callId), callId, localHold: true, currentWebRtcCall: false });
  /** The settings that the devices of a person have in common. */
  const share = (mutedCalls: readonly string[] = []) => {
    const settings = new Map([['mutedCalls', new DataEventDispatcher<readonly unknown[]>(mutedCalls)]]);
    const shared = ({ key }: { readonly key: string }) => {
      const setting = settings.get(key) ?? new DataEventDispatcher<readonly unknown[]>([]);
      settings.set(key, setting);
      const update = async (change: (all: readonly unknown[]) => readonly unknown[]) => {
        setting.trigger(change(setting.value!));
        return setting.value!;
      };
      return Object.assign(setting, { update });
    };
    return {
      devices: { share: shared as never },
      muted: () => settings.get('mutedCalls')!.value!.toSorted(),
    };
  };

  it.each<[string, string[], [string?, string?], boolean]>([
    ['was muted with somebody who waited, and is heard as in the talk', ['1'], [], false],
    ['was muted in the talk', ['2'], [], true],
    ['was muted in the conference, to which the talk comes', ['1'], ['c'], true],
    ['was muted in the talk, which comes to a conference', ['2'], ['c'], true],
    ['talks in the conference, to which somebody comes who waited', ['1'], [undefined, 'c'], false],
  ])('who merges them %s', (_, muted, [first, second], expected) => {
    const shared = share(muted);
    const { push, legs } = setUpCalls({}, shared.devices);
    legs.trigger([held('1'), talk('2')]);
    push(open('1', first), open('2', second));
    push(open('1', 'c'), open('2', 'c'));
    expect(shared.muted()).toEqual(expected ? ['1', '2'] : []);
  });

  it('is muted on all devices until the button is pressed', async () => {
    const shared = share();
    const [here, there] = [setUpCalls({}, shared.devices), setUpCalls({}, shared.devices)];
    here.legs.trigger([talk('1')]);
    const inConference = { myEndpointDeviceId: ownPhone.id, allowDisableSendAudio: true, canSendAudio: true };
    for (const { push } of [here, there]) push(open('1', 'c', inConference));
    const [call] = here.control.ownActiveCalls.value!.calls as [never];
    await here.control.muteLocal(call, 'user');
    // Where they would be heard.
    there.push(open('1', 'c', { ...inConference, myEndpointDeviceId: deskPhone.id }));
    expect(there.control.ownActiveCalls.value!.calls[0]!.callActionInfo).toMatchObject({
      muteLocal: false,
      canMuteLocal: true,
    });
    there.push(open('1', 'c', inConference));
    await there.control.moveToDevice(there.control.ownActiveCalls.value!.calls[0]!);
    expect(there.controller.makeCall.mock.lastCall).toMatchObject([ownPhone, { muted: true }]);
    const [seen] = there.control.ownActiveCalls.value!.calls;
    expect(seen!.callActionInfo).toMatchObject({
      muteLocal: true,
      canMuteLocal: false,
      canUnmuteLocal: true,
    });
    await there.control.unmuteLocal(seen!, 'user');
    expect(here.surroundings.userMedia.setLocalMute).toHaveBeenLastCalledWith(1, false);
    expect(shared.muted()).toEqual([]);
  });

  it('stays as they pressed last, although the server had not taken what they pressed before', async () => {
    const stored = new DataEventDispatcher<readonly string[]>([]);
    const update = vi.fn(async (change: (all: readonly string[]) => readonly string[]) => {
      stored.trigger(change(stored.value!));
      return stored.value!;
    });
    const muted = new SharedIds(Object.assign(stored, { update }));
    update.mockRejectedValueOnce(new Error('no line'));
    for (const on of [true, false]) {
      muted.set([{ callId: '1' }], on);
      await vi.advanceTimersByTimeAsync(0);
    }
    stored.trigger(['2']);
    expect(muted.all.value).toEqual(['2']);
  });

  it('talks in one of them, on whichever device, and goes on when somebody was only brought in from there', async () => {
    const { controller, legs, push } = setUpCalls();
    const done = () => vi.advanceTimersByTimeAsync(0);
    push(open('3'));
    legs.trigger([talk('1')]);
    push(open('3', undefined, { onHold: true }), open('1', 'c'));
    expect(controller.hold).not.toHaveBeenCalled();
    controller.hold.mockImplementation(async () => {
      legs.trigger([held('1')]);
      return true;
    });
    // It has rung here as well.
    legs.trigger([talk('1'), leg({ webrtcCallId: 2, callId: '2' })]);
    push(open('1', 'c'), open('2'));
    expect(controller.hold.mock.calls).toEqual([[1]]);
    await done();
    push(open('1', 'c', { onHold: true }), open('2', 'c'));
    expect(controller.resume).not.toHaveBeenCalled();
    push(open('1', 'c', { onHold: true }), open('2', 'c', { myEndpointOpen: false }));
    expect(controller.resume).toHaveBeenCalledWith(1, 'Audio');
  });

  it('goes on with whom they resumed last, although the server tells late of the one before', () => {
    const { controller, legs, push } = setUpCalls();
    legs.trigger([talk('1'), held('2')]);
    push(open('1'), open('2', undefined, { onHold: true }));
    push(open('1', undefined, { onHold: true }), open('2'));
    expect(controller.hold).not.toHaveBeenCalled();
    push(open('1'), open('2', undefined, { onHold: true }));
    // Taken to another device.
    push(open('1'), open('2'));
    legs.trigger([talk('1')]);
    expect(controller.hold).toHaveBeenCalledWith(1);
  });

  it('goes on with whom they have answered when somebody answers whom they had called before', () => {
    const { controller, legs, push } = setUpCalls();
    legs.trigger([talk('1'), leg({ webrtcCallId: 2, callId: '2', outbound: true })]);
    push(open('1'));
    push(open('1'), open('2'));
    expect(controller.hold).not.toHaveBeenCalled();
  });

  it('is not heard over a phone on the desk while they talk here', async () => {
    const { act, control, controller, legs, push, surroundings } = setUpCalls();
    const desk = (canSendAudio: boolean) =>
      open('3', undefined, { allowDisableSendAudio: true, canSendAudio });
    const asked = () => act.mock.calls.splice(0).map(([request]) => request);
    push(desk(true));
    legs.trigger([talk('1')]);
    push(desk(true), open('1'));
    expect(asked()).toMatchObject([{ muteAction: 'DisableSendAudio', otherCallId: '3' }]);
    push(desk(false), open('1'));
    legs.trigger([]);
    push(desk(false));
    expect(asked()).toMatchObject([{ muteAction: 'EnableSendAudio', otherCallId: '3' }]);

    push(desk(true));
    legs.trigger([talk('1')]);
    push(desk(false), open('1'));
    asked();
    // The call from the desk is taken here.
    await control.moveToDevice(control.ownActiveCalls.value!.calls.find(({ callId }) => callId === '3')!);
    expect(controller.makeCall.mock.lastCall).toMatchObject([ownPhone, { muted: false }]);
    legs.trigger([held('1'), openLeg({ webrtcCallId: 3, callId: '3', localMute: true })]);
    expect(surroundings.userMedia.setLocalMute).toHaveBeenCalledWith(3, false);
    expect(asked()).toMatchObject([{ muteAction: 'EnableSendAudio' }]);
  });

  it.each([
    ['they talk', false],
    ['another device has asked for it', true],
  ])(
    'passes one on, which waits when %s, and rings when nobody takes it until the user does',
    async (_, isElsewhere) => {
      const { devices } = share();
      const { control, controller, legs, push, surroundings } = setUpCalls({}, devices);
      const other = setUpCalls({}, devices);
      const { playRingToneWebRtc, stopRingToneWebRtc } = surroundings.ringing.tones;
      const target = (status: 'Connecting' | 'Closed') =>
        serverCall({ callId: '2', status, personalCallDirection: 'Source', startTime: now, endTime: now });
      legs.trigger([talk('1')]);
      for (const client of [{ push }, other]) client.push(open('1'));
      const phone = (isElsewhere ? other : { control }).control;
      await phone.forwardCall(phone.ownActiveCalls.value!.calls[0]!, { number: '12' }, { name: 'Bert' });
      expect(controller.hold).toHaveBeenCalledWith(1);
      legs.trigger([held('1')]);
      push(open('1'), target('Connecting'));
      expect(control.forwards.value).toMatchObject([{ callId: '1', to: 'Bert' }]);
      push(open('1'), target('Closed'));
      expect(control.forwards.value).toMatchObject([{ back: true }]);
      expect(playRingToneWebRtc).toHaveBeenCalledOnce();
      vi.mocked(stopRingToneWebRtc).mockClear();
      legs.trigger([talk('1')]);
      expect(control.forwards.value).toEqual([]);
      expect(stopRingToneWebRtc).toHaveBeenCalled();
    },
  );

  it('is not heard by whom they pass on from another device, until that one is back', async () => {
    const { act, control, push } = setUpCalls();
    const there = (canSendAudio: boolean) =>
      open('1', undefined, { allowDisableSendAudio: true, canSendAudio });
    const target = (status: 'Connecting' | 'Closed') =>
      serverCall({ callId: '2', status, personalCallDirection: 'Source', startTime: now, endTime: now });
    push(there(true));
    await control.forwardCall(control.ownActiveCalls.value!.calls[0]!, { number: '12' });
    push(there(false), target('Connecting'));
    push(there(false), target('Closed'));
    const asked = act.mock.calls.map(([request]) => request).slice(1);
    expect(asked).toMatchObject([{ muteAction: 'DisableSendAudio' }, { muteAction: 'EnableSendAudio' }]);
  });

  it('passes one on to another colleague, and it rings no more at the first one', async () => {
    const { act, control, legs, push } = setUpCalls();
    const target = serverCall({
      callId: '2',
      status: 'Connecting',
      personalCallDirection: 'Source',
      startTime: now,
    });
    const forward = (number: string) =>
      control.forwardCall(control.ownActiveCalls.value!.calls[0]!, { number });
    legs.trigger([talk('1')]);
    push(open('1'));
    await forward('12');
    legs.trigger([held('1')]);
    push(open('1'), target);
    act.mockClear();
    await vi.advanceTimersByTimeAsync(5000);
    await forward('13');
    expect(act.mock.calls.map(([request]) => request)).toMatchObject([
      { targetNumber: '13' },
      { callId: '2', reason: 'taken back' },
    ]);
  });

  it.each([
    ['to talk to them', undefined, 1],
    ['into a conference', 'c', 1],
    ['into a conference when nobody has answered', 'c', 0],
  ])('takes one back %s, and it rings no more', async (_, conferenceId, endings) => {
    const { act, control, legs, push, surroundings } = setUpCalls();
    const status = endings ? 'Connecting' : 'Closed';
    const target = serverCall({
      callId: '2',
      status,
      personalCallDirection: 'Source',
      startTime: now,
      endTime: now,
    });
    legs.trigger([talk('1')]);
    push(open('1'));
    await control.forwardCall(control.ownActiveCalls.value!.calls[0]!, { number: '12' });
    legs.trigger([held('1')]);
    push(open('1'), target);
    act.mockClear();
    const stop = vi.mocked(surroundings.ringing.tones.stopRingToneWebRtc).mockClear();
    if (!conferenceId) legs.trigger([talk('1')]);
    push(open('1', conferenceId), target);
    await vi.advanceTimersByTimeAsync(0);
    expect(act.mock.calls.filter(([request]) => request instanceof CallActionHangupRequest)).toHaveLength(
      endings,
    );
    expect(control.forwards.value).toEqual([]);
    expect(stop).toHaveBeenCalled();
  });
});
