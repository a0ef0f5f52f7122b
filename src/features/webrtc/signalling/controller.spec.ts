import { NEVER, Observable, Subject, type Subscriber } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { encode } from '#api/channel/codec';
import { ApiClientError } from '#api/contract/api-client-error';
import {
  type CallSendQueryContent,
  CallSendResponse,
  CallSignal,
  CallSubscribeResponse,
  GuestCallSubscribeResponse,
} from '#api/messages/call-signals';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { errorLines } from '#ui/frame/error-lines';
import { describeCall, FakeConnection } from '../connection/testing';
import type {
  ConnectionMediaState,
  MediaStreamType,
  OpenOptions,
  UserMediaDevices,
  UserMediaStreams,
} from '../contract/media';
import { WebRtcCallControllerServiceImpl } from './controller';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('RTCPeerConnection', FakeConnection);
  const capabilities = { getCapabilities: () => ({ codecs: [] }) };
  vi.stubGlobal('RTCRtpSender', capabilities);
  vi.stubGlobal('RTCRtpReceiver', capabilities);
  vi.stubGlobal('MediaStream', class {});
  FakeConnection.all.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const phone = { id: 7 } as never;
const audio = describeCall('far 1', 'audio sendrecv');
const success = (fields: Parameters<typeof CallSignal.of<CallSignal>>[0] = {}) =>
  CallSendResponse.of({ success: true, signal: fields.signalType && CallSignal.of(fields) });
const trying = success({ signalType: 'Trying', dialogId: 'd1', callId: '17_0' });

function setUp() {
  const news = new Subject<CallSubscribeResponse | GuestCallSubscribeResponse | CallSignal>();
  const said: string[] = [];
  const answers = new EventDispatcher<{ readonly content: unknown }>();
  const client = {
    api: {
      onQueryContentFromServer: answers,
      permanentSubscription: (source: () => unknown) => source(),
      onNewConnectionReady: { observe: () => NEVER },
    },
    observeRequestCalls: () => news,
    observeRequestGuestCalls: () => news,
    invite: vi.fn(async (_: unknown) => trying),
    /** What the server answers to each signal. */
    answer: vi.fn(async (_: CallSignal) => success()),
    async send({ callSignal }: CallSendQueryContent) {
      if (!callSignal) return success();
      said.push(callSignal.signalType!);
      return client.answer(callSignal);
    },
  };

  let lastId = 0;
  const microphones = new Set<number>();
  /** One call has them at a time. */
  let owner: { readonly id: number; readonly subscriber: Subscriber<UserMediaStreams> } | undefined;
  /** Asks the user, who may take the time or refuse. */
  const permission = vi.fn(async () => {});
  /** How loud the user is at each moment. */
  const loudness = vi.fn(() => 0);
  const track = (kind: string): MediaStreamTrack =>
    ({ kind, clone: () => track(kind), stop: () => {} }) as MediaStreamTrack;
  const userMedia = {
    newUserMediaConsumerId: () => ++lastId,
    changeUserMedia: async () => false,
    ensureMediaAccess: async () => {},
    getAudioLevel: loudness,
    lastAudioInputChange: new DataEventDispatcher(0),
    openUserMedia: (_: string, id: number, type: MediaStreamType, options?: OpenOptions) =>
      new Observable<UserMediaStreams>((subscriber) => {
        microphones.add(id);
        const video = type === 'Video' ? { track: track('video') } : undefined;
        const sound = options?.withoutMicrophone ? undefined : track('audio');
        const streams = { type, mute: false, audio: { track: sound }, video };
        (sound ? permission() : Promise.resolve()).then(
          () => {
            if (owner && owner.id !== id) owner.subscriber.complete();
            owner = { id, subscriber };
            subscriber.next(streams as UserMediaStreams);
          },
          (error) => subscriber.error(error),
        );
        return () => microphones.delete(id);
      }),
  };
  const callMedia = {
    remoteMediaChanged: vi.fn(async (_id: number, _debugInfo: string, _state: ConnectionMediaState) => {}),
    remoteMediaStopped: vi.fn(async () => {}),
  };
  const devices = { audioSupport: true, videoSupport: true } as UserMediaDevices;
  const userMediaDevices = new DataEventDispatcher(devices);
  const publishError = vi.fn();
  const askToStopCamera = vi.fn<(stop: () => void) => void>();
  const controller = new WebRtcCallControllerServiceImpl({
    client: client as never,
    clock: systemClock,
    userMedia: userMedia as never,
    callMedia: callMedia as never,
    userMediaDevices,
    publishError,
    askToStopCamera,
  });
  void controller.registerIncomingCalls({ deviceIds: [7], autoAnswerAllowed: true });
  news.next(CallSubscribeResponse.of({ loginId: 'me', supported: true, videoAllowed: true }));

  const hear = async (
    signalType: CallSignal['signalType'],
    fields: Parameters<typeof CallSignal.of<CallSignal>>[0] = {},
  ) => {
    news.next(CallSignal.of({ signalType, dialogId: 'd1', callId: '17_0', ...fields }));
    await vi.advanceTimersByTimeAsync(10);
  };
  const dial = () => controller.makeCall(phone, { routeId: 1, targetNumber: '12', type: 'Audio' });
  /** An open call. */
  const talk = async () => {
    await dial();
    await hear('Ok', { sdp: audio });
    FakeConnection.all[0]!.connect();
    said.length = 0;
  };
  const calls = () => controller.calls.value ?? [];
  /** What the user sees and hears of the far end. */
  const shown = () => callMedia.remoteMediaChanged.mock.lastCall?.[2];
  return {
    controller,
    client,
    answers,
    news,
    permission,
    microphones,
    userMedia,
    userMediaDevices,
    loudness,
    publishError,
    askToStopCamera,
    said,
    hear,
    dial,
    talk,
    calls,
    shown,
  };
}

describe('a call that the user places', () => {
  it.each([
    ['Ok', { sdp: audio }, { terminated: false, remoteMediaType: 'Audio' }],
    ['Bye', { closedReason: 'NotFound' }, { terminated: true, terminatedReason: 'NotFound' }],
  ] as const)('understands %s before it knows its dialog', async (signalType, fields, expected) => {
    const { client, hear, dial, calls } = setUp();
    const answered = Promise.withResolvers<typeof trying>();
    client.invite.mockReturnValue(answered.promise);
    const dialled = dial();
    await vi.advanceTimersByTimeAsync(10);
    await hear(signalType, fields);
    answered.resolve(trying);
    await dialled;
    await vi.advanceTimersByTimeAsync(10);
    expect(calls()).toMatchObject([expected]);
  });

  it('is answered at once when it picks up another, and lets everybody else ring', async () => {
    const { client, hear, dial, calls, said } = setUp();
    const answered = Promise.withResolvers<typeof trying>();
    client.invite.mockReturnValue(answered.promise);
    const dialled = dial();
    await vi.advanceTimersByTimeAsync(10);
    await hear('Invite', { sdp: audio });
    await hear('Invite', { sdp: audio, dialogId: 'd2', callId: '18_0' });
    expect(calls()).toHaveLength(1);
    answered.resolve(trying);
    await dialled;
    await vi.advanceTimersByTimeAsync(10);
    expect(said).toEqual(['Ok']);
    expect(calls().map(({ outbound }) => outbound)).toEqual([true, false]);
  });

  it('is taken back when the user hangs up before the server has answered', async () => {
    const { controller, client, said, microphones, dial } = setUp();
    const answered = Promise.withResolvers<typeof trying>();
    client.invite.mockReturnValue(answered.promise);
    const dialled = dial();
    await vi.advanceTimersByTimeAsync(10);
    await controller.hangup(1, 'changed my mind');
    expect(microphones.size).toBe(0);
    answered.resolve(trying);
    await dialled;
    expect(said).toEqual(['Bye']);
  });

  it.each<[string, (phone: ReturnType<typeof setUp>) => unknown]>([
    ['answers late', ({ answers }) => answers.trigger({ content: trying })],
    ['lets it ring after all', ({ hear }) => hear('Ringing')],
  ])('is taken back when the server could not be reached, but %s', async (_, begin) => {
    const phone = setUp();
    phone.client.invite.mockRejectedValueOnce(new ApiClientError('Timeout'));
    await expect(phone.dial()).rejects.toThrow();
    await begin(phone);
    await phone.hear('Ringing');
    expect(phone.said).toEqual(['Bye']);
  });

  it('is taken back also when the user has called again before the server answers', async () => {
    const { client, answers, dial, hear, said, calls } = setUp();
    client.invite.mockRejectedValueOnce(new ApiClientError('Timeout'));
    await expect(dial()).rejects.toThrow();
    const answered = Promise.withResolvers<typeof trying>();
    client.invite.mockReturnValue(answered.promise);
    const again = dial();
    await vi.advanceTimersByTimeAsync(10);
    answers.trigger({ content: trying });
    await hear('Ringing');
    const second = { signalType: 'Trying', dialogId: 'd2', callId: '18_0' } as const;
    answers.trigger({ content: success(second) });
    answered.resolve(success(second));
    await again;
    expect(said).toEqual(['Bye']);
    expect(calls().map(({ terminated }) => terminated)).toEqual([true, false]);
  });

  it('tells why it cannot be placed, and lets the next one through', async () => {
    const { permission, client, dial, calls } = setUp();
    permission.mockRejectedValueOnce('no microphone');
    await expect(dial()).rejects.toBe('no microphone');
    client.invite.mockResolvedValueOnce(CallSendResponse.of({ errorMessage: 'Not today' }));
    await expect(dial()).rejects.toThrow('Not today');
    await dial();
    expect(calls().map(({ terminatedReason }) => terminatedReason)).toEqual([
      'MakeCallFailed',
      'MakeCallFailed',
      undefined,
    ]);
  });
});

it('a browser that cannot carry calls can still say that it takes none', async () => {
  vi.stubGlobal('RTCRtpSender', undefined);
  vi.stubGlobal('RTCRtpReceiver', undefined);
  const { controller } = setUp();
  await expect(controller.unregisterIncomingCalls()).resolves.toBeUndefined();
});

it('a guest calls from the device that the server has made', async () => {
  const { controller, client, news, dial } = setUp();
  controller.registerGuestDevice('Visitor');
  news.next(GuestCallSubscribeResponse.of({ loginId: 'guest', registeredDeviceId: 'g1' }));
  await dial();
  expect(client.invite).toHaveBeenCalledWith(
    expect.objectContaining({ loginId: 'guest', registeredDeviceId: 'g1', sdp: expect.any(String) }),
  );
});

describe('a call that rings', () => {
  const ring = async (fields = {}) => {
    const all = setUp();
    await all.hear('Invite', { sdp: audio, ...fields });
    return all;
  };

  it.each([
    ['is over when another device was quicker', true],
    ['rings on when its answer is refused, and can be answered again', false],
  ])('%s', async (_, quicker) => {
    const { controller, client, microphones, calls, hear } = await ring();
    client.answer.mockResolvedValueOnce(CallSendResponse.of({ errorMessage: 'Not now' }));
    const answer = controller.answerCall(1, 'Audio').catch(errorLines);
    await vi.advanceTimersByTimeAsync(10);
    if (quicker) await hear('Bye', { closedReason: 'AnsweredElsewhere' });
    await vi.advanceTimersByTimeAsync(500);
    expect(await answer).toEqual(quicker ? false : [{ msg: 'Not now' }]);
    expect(microphones.size).toBe(0);
    const terminatedReason = quicker ? 'OtherHangup' : undefined;
    expect(calls()).toMatchObject([{ terminatedReason, currentWebRtcCall: false }]);
    expect(await controller.answerCall(1, 'Audio')).toBe(!quicker);
  });

  it('lets the user go on with whom they talked when it can no longer be answered', async () => {
    const { controller, client, hear, talk, calls } = setUp();
    await talk();
    await hear('Invite', { sdp: audio, dialogId: 'd2', callId: '18_0' });
    client.answer.mockResolvedValueOnce(CallSendResponse.of({ errorMessage: 'Too late' }));
    const answer = controller.answerCall(2, 'Audio');
    await vi.advanceTimersByTimeAsync(10);
    expect(calls()[0]).toMatchObject({ localHold: true });
    await hear('Bye', { dialogId: 'd2', callId: '18_0' });
    await vi.advanceTimersByTimeAsync(1000);
    expect(await answer).toBe(false);
    expect(calls()[0]).toMatchObject({ localHold: false, currentWebRtcCall: true });
  });

  it('can be listened to without a microphone, which the user is told', async () => {
    const { controller, client, hear, permission, publishError, calls } = await ring();
    permission.mockRejectedValueOnce({ titleKey: 'no microphone' });
    expect(await controller.answerCall(1, 'Audio')).toBe(true);
    expect(publishError).toHaveBeenCalledWith('no microphone', []);
    expect(client.answer.mock.calls[0]?.[0].sdp).toContain('a=sendrecv');
    await hear('Ack');
    expect(FakeConnection.all[0]?.sent).toEqual([]);
    expect(calls()).toMatchObject([
      { localHold: false, remoteMediaType: 'Audio', currentWebRtcCall: true, canMuteLocal: true },
    ]);
  });

  it('is neither answered nor begun with pictures that the server forbids', async () => {
    const { controller, news } = await ring({
      sdp: describeCall('far 1', 'audio sendrecv', 'video sendrecv'),
    });
    expect(controller.canAnswer(1, 'Video')).toBe(true);
    news.next(CallSubscribeResponse.of({ loginId: 'me', supported: true, videoAllowed: false }));
    expect(controller.canAnswer(1, 'Video')).toBe(false);
    const video = { routeId: 1, targetNumber: '12', type: 'Video' } as const;
    const failure = await controller.makeCall(phone, video).catch(errorLines);
    expect(failure).toEqual([{ key: 'error.media.notPossible' }]);
    expect(controller.calls.value).toHaveLength(1);
  });

  it('is answered with sound alone when the camera fails', async () => {
    const { controller, permission, publishError, calls } = await ring({
      sdp: describeCall('far 1', 'audio sendrecv', 'video sendrecv'),
    });
    permission.mockRejectedValueOnce({ titleKey: 'no camera' });
    expect(await controller.answerCall(1, 'Video')).toBe(true);
    expect(publishError).toHaveBeenCalledWith('no camera', []);
    expect(calls()).toMatchObject([{ localMediaType: 'Audio', canMuteLocal: false }]);
  });

  it('can be answered after a first attempt came to nothing', async () => {
    const { controller, client } = await ring();
    expect(await controller.answerCall(1, 'Video')).toBe(false);
    const [first, second] = [controller.answerCall(1, 'Audio'), controller.answerCall(1, 'Audio')];
    expect(await Promise.all([first, second])).toEqual([true, false]);
    expect(client.answer).toHaveBeenCalledOnce();
  });

  it.each([
    ['that may', 0, true, true],
    ['that has to wait', 5, true, false],
    ['that must not', 0, false, false],
    ['that is not asked to', -1, true, false],
  ])('is answered at once by a phone %s', async (_, autoAnswerSeconds, autoAnswerAllowed, answered) => {
    const { controller, hear, said } = setUp();
    await controller.registerIncomingCalls({ deviceIds: [7], autoAnswerAllowed });
    await hear('Invite', { sdp: audio, autoAnswerSeconds });
    expect(said).toEqual(answered ? ['Ok'] : []);
  });

  it.each([
    [29_000, ['Ok']],
    [31_000, []],
  ])('%i ms after it was promised is answered accordingly', async (later, expected) => {
    const { controller, hear, said } = setUp();
    await controller.registerAutoAnswerCallId('17_0', 'Audio');
    await vi.advanceTimersByTimeAsync(later);
    await hear('Invite', { sdp: audio });
    expect(said).toEqual(expected);
  });
});

describe('an open call', () => {
  it('keeps its old media until the far end agrees to new ones, and asks again when it was refused', async () => {
    const { controller, client, hear, talk, said } = setUp();
    await talk();
    client.answer.mockResolvedValueOnce(CallSendResponse.of({ errorMessage: 'Not now' }));
    await controller.resume(1, 'Video');
    await vi.advanceTimersByTimeAsync(10);
    const kinds = () => FakeConnection.all.filter(({ closed }) => !closed).map(({ sent }) => sent.length);
    expect([said, kinds()]).toEqual([['Invite'], [1]]);

    await vi.advanceTimersByTimeAsync(2000);
    expect([said, kinds()]).toEqual([
      ['Invite', 'Invite'],
      [1, 2],
    ]);
    await hear('Ok', { sdp: describeCall('far 2', 'audio sendrecv', 'video recvonly') });
    expect(kinds()).toEqual([1, 2]);
    FakeConnection.all.at(-1)!.connect();
    await vi.advanceTimersByTimeAsync(1000);
    expect(kinds()).toEqual([2]);
  });

  it('goes on when a later answer makes no sense, while a first one like that ends it', async () => {
    const [open, begun] = [setUp(), setUp()];
    await open.talk();
    FakeConnection.all[0]!.connect('disconnected');
    await open.controller.resume(1, 'Video');
    await open.hear('Ok');
    await vi.advanceTimersByTimeAsync(2000);
    expect([open.calls(), open.said]).toMatchObject([[{ terminated: false }], ['Invite', 'Invite']]);

    await begun.dial();
    await begun.hear('Ok');
    expect([begun.calls(), begun.said]).toMatchObject([[{ terminatedReason: 'RenegotiateFailed' }], ['Bye']]);
  });

  it('goes on as soon as the user wants it, while the server still takes note of the hold', async () => {
    const { controller, client, talk, calls } = setUp();
    await talk();
    client.answer.mockReturnValueOnce(new Promise(() => {}));
    await controller.hold(1);
    await vi.advanceTimersByTimeAsync(10);
    expect(calls()).toMatchObject([{ localHold: true }]);
    await controller.resume(1, 'Audio');
    expect(calls()).toMatchObject([{ localHold: false }]);
  });

  it('says after a lost line what the user wants by then, and nothing that was meant before', async () => {
    const { controller, client, talk } = setUp();
    await talk();
    const lineLost = Promise.withResolvers<typeof trying>();
    client.answer.mockReturnValueOnce(lineLost.promise);
    await controller.resume(1, 'Video');
    await vi.advanceTimersByTimeAsync(10);
    await controller.resume(1, 'Audio');
    await vi.advanceTimersByTimeAsync(10);
    lineLost.reject(new ApiClientError('Disconnect'));
    await vi.advanceTimersByTimeAsync(5000);
    expect(client.answer.mock.calls.map(([{ sdp }]) => sdp?.includes('video'))).toEqual([true, false]);
  });

  it('takes nothing from the far end while it is held', async () => {
    const { controller, client, hear, talk } = setUp();
    await talk();
    await controller.hold(1);
    await hear('Ok', { sdp: audio });
    await hear('Invite', { sdp: describeCall('far 1', 'audio sendrecv', 'video sendrecv') });
    const { signalType, sdp } = client.answer.mock.lastCall![0];
    expect([signalType, sdp?.match(/(?<=a=)(inactive|\w+only|sendrecv)/g)]).toEqual([
      'Ok',
      ['inactive', 'inactive'],
    ]);
  });

  it('can be held again while the far end changes something', async () => {
    const { controller, client, hear, talk, calls } = setUp();
    await talk();
    await controller.hold(1);
    await hear('Ok', { sdp: audio });
    await controller.resume(1, 'Audio');
    await vi.advanceTimersByTimeAsync(10);
    client.answer.mockReturnValueOnce(new Promise(() => {}));
    await hear('Invite', { sdp: describeCall('far 2', 'audio sendrecv') });
    expect(calls()).toMatchObject([{ localHold: false }]);
    await controller.hold(1);
    expect(calls()).toMatchObject([{ localHold: true }]);
  });

  it('does what the user has wanted last, however long the devices take', async () => {
    const { controller, userMedia, talk, publishError, calls } = setUp();
    await talk();
    const sent = () => FakeConnection.all.at(-1)!.sent.map(({ kind }) => kind);
    await controller.hold(1);
    await Promise.all([controller.resume(1, 'Audio'), controller.resume(1, 'Audio')]);
    await vi.advanceTimersByTimeAsync(10);
    expect([sent(), publishError.mock.calls]).toEqual([['audio'], []]);

    const opened = Promise.withResolvers<boolean>();
    vi.spyOn(userMedia, 'changeUserMedia').mockReturnValue(opened.promise);
    const camera = controller.resume(1, 'Video');
    await controller.hold(1);
    opened.resolve(false);
    await camera;
    await vi.advanceTimersByTimeAsync(10);
    expect([sent(), calls()]).toMatchObject([[], [{ localHold: true }]]);
  });

  it('answers the far end first when both want something else', async () => {
    const { controller, hear, talk, said } = setUp();
    await talk();
    await controller.resume(1, 'Video');
    await vi.advanceTimersByTimeAsync(10);
    // The server has dropped our offer.
    await hear('Invite', { sdp: describeCall('far 1', 'audio sendonly') });
    expect(said).toEqual(['Invite', 'Ok', 'Invite']);
  });

  it('takes the camera off the line again that was put away while both sides were agreeing', async () => {
    const { client, controller, hear, talk, said } = setUp();
    await talk();
    await controller.resume(1, 'Video');
    const taken = Promise.withResolvers<ReturnType<typeof success>>();
    await vi.advanceTimersByTimeAsync(10);
    client.answer.mockReturnValueOnce(taken.promise);
    await hear('Invite', { sdp: describeCall('far 2', 'audio sendrecv', 'video sendrecv') });
    await controller.resume(1, 'Audio');
    taken.resolve(success());
    await vi.advanceTimersByTimeAsync(10);
    expect(said).toEqual(['Invite', 'Ok', 'Invite']);
    expect(FakeConnection.all.at(-1)!.getTransceivers()).toHaveLength(1);
  });

  it('shows the picture that the far end adds, and none on hold', async () => {
    const { hear, talk, shown } = setUp();
    await talk();
    await hear('Invite', { sdp: describeCall('far 1', 'audio sendrecv', 'video sendrecv') });
    expect(shown()).toMatchObject({ type: 'Video', hold: false });
    await hear('Invite', { sdp: describeCall('far 1', 'audio sendonly', 'video inactive') });
    expect(shown()).toMatchObject({ type: 'Audio', hold: true });
  });

  it('asks the user when somebody wants the camera to stop, as long as it is on', async () => {
    const { controller, talk, askToStopCamera, calls } = setUp();
    await talk();
    const data = encode({ type: 'RequestVideoStop', videoType: 1, participant: 0 }).buffer;
    const ask = () => FakeConnection.all.at(-1)!.channel.onmessage?.({ data });
    ask();
    expect(askToStopCamera).not.toHaveBeenCalled();
    await controller.resume(1, 'Video');
    ask();
    expect(calls()).toMatchObject([{ localMediaType: 'Video' }]);
    askToStopCamera.mock.lastCall?.[0]();
    await vi.advanceTimersByTimeAsync(10);
    expect(calls()).toMatchObject([{ localMediaType: 'Audio' }]);
  });

  it('notices a short word of the user', async () => {
    const { controller, loudness, talk } = setUp();
    await talk();
    const updates: unknown[] = [];
    controller.observeParticipantStatus(1).subscribe(({ update }) => updates.push(update));
    loudness.mockReturnValueOnce(0.3);
    await vi.advanceTimersByTimeAsync(500);
    expect(updates.at(-1)).toMatchObject({ localAudioLevel: 0.3, speakingDetected: true });
  });

  it.each([
    ['finds another way when the user changes the network', 'disconnected', 'Failed', ['Invite']],
    ['goes on when the network was gone but for a moment', 'connected', 'Connecting', []],
  ])('%s', async (_, next, rtpConnectionStatus, expected) => {
    const { controller, talk, said } = setUp();
    await talk();
    const [connection] = FakeConnection.all;
    connection!.connect('disconnected');
    connection!.connect(next);
    await vi.advanceTimersByTimeAsync(1500);
    expect(said).toEqual(expected);
    const statuses: unknown[] = [];
    controller.observeParticipantStatus(1).subscribe(({ update }) => statuses.push(update));
    expect(statuses).toMatchObject([{ rtpConnectionStatus }]);
  });

  it('is over at once when the user hangs up, whenever the server hears of it', async () => {
    const { controller, client, microphones, talk, calls } = setUp();
    await talk();
    client.answer.mockReturnValue(new Promise(() => {}));
    void controller.hangup(1, 'enough');
    expect([microphones.size, FakeConnection.all.every(({ closed }) => closed)]).toEqual([0, true]);
    expect(calls()).toMatchObject([{ terminatedReason: 'LocalHangup', sendingHangup: true }]);
  });

  it('is said to be over until the server has ended it, too', async () => {
    const { controller, client, said, hear, talk } = setUp();
    await talk();
    client.answer.mockResolvedValue(CallSendResponse.of({ errorMessage: 'Not now' }));
    await expect(controller.hangup(1, 'enough')).rejects.toThrow('Not now');
    await vi.advanceTimersByTimeAsync(2000);
    expect(said).toEqual(['Bye', 'Bye', 'Bye']);
    await hear('Bye');
    await vi.advanceTimersByTimeAsync(20_000);
    expect(said).toHaveLength(3);
  });
});
