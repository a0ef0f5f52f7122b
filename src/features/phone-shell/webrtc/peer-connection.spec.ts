import { beforeEach, expect, it, vi } from 'vitest';
import type { WebRTCBridge } from '../bridge/web-rtc-bridge';
import { processIceCandidateEvent, processStateEvent, processStreamEvent } from './connection-events';
import { NativeMediaStream } from './media-stream';
import { NativeMediaStreamTrack } from './media-stream-track';
import { useWebRtcBridge } from './native-object';
import { NativePeerConnection } from './peer-connection';
import { toSessionDescription } from './session-description';
import { NativeVideoRenderer } from './video-renderer';

type Call = readonly [member: string, ...args: unknown[]];

/** A phone that notes what it is asked, and answers what a test wants. */
const asked: Call[] = [];
let answers: Partial<Record<keyof WebRTCBridge, (...args: never[]) => unknown>> = {};

beforeEach(() => {
  asked.length = 0;
  answers = {};
  useWebRtcBridge(
    new Proxy({} as WebRTCBridge, {
      get:
        (_, member: keyof WebRTCBridge) =>
        async (...args: never[]) => {
          asked.push([member, ...args]);
          return answers[member]?.(...args);
        },
    }),
  );
});

const settled = () => new Promise((resolve) => setTimeout(resolve));
const track = (id: string, kind: 'audio' | 'video' = 'audio') =>
  NativeMediaStreamTrack.findOrCreate({ id, kind });
const offer = { type: 'offer', sdp: 'v=0' } as const;

it('asks one thing after the other, statistics excepted', async () => {
  const { promise: slow, resolve: finish } = Promise.withResolvers<unknown>();
  answers.peerConnectionCreateOffer = () => slow;
  const connection = new NativePeerConnection();
  const offered = connection.createOffer();
  const sender = connection.addTrack(track('t1'));
  void sender.getStats();
  await settled();
  expect(asked.map(([member]) => member)).toEqual([
    'peerConnectionCreate',
    'peerConnectionGetStatsForSender',
    'peerConnectionCreateOffer',
  ]);
  finish({ sdp: offer });
  expect(await offered).toEqual(offer);
  await settled();
  expect(asked.at(-1)).toEqual(['peerConnectionAddTrack', connection.id, 't1', sender.id]);
});

it('takes the list of the phone for the truth, and keeps the objects that people hold', async () => {
  const connection = new NativePeerConnection();
  const [first, second] = [connection.addTransceiver('audio'), connection.addTransceiver('video')];
  connection.updateTransceiversState([
    { id: 'new', mid: '2', receiver: { track: { id: 'r', kind: 'video' } } },
    { id: first.id, mid: '0', direction: 'recvonly', currentDirection: 'inactive' },
  ]);
  const [created, kept, ...rest] = connection.getTransceivers();
  expect(kept).toBe(first);
  expect([created?.receiver.track?.id, kept?.mid, kept?.direction, kept?.currentDirection]).toEqual([
    'r',
    '0',
    'recvonly',
    'inactive',
  ]);
  expect(rest).toEqual([]);
  expect(NativePeerConnection.findTransceiver(second)).toBeUndefined();
});

it('is of no more use once it is closed', async () => {
  const connection = new NativePeerConnection();
  connection.close();
  expect(connection.signalingState).toBe('closed');
  expect(await connection._createOffer()).toBeUndefined();
  await connection._setLocalDescription(offer);
  for (const refused of [
    () => connection._setRemoteDescription(offer),
    () => connection._addIceCandidate({}),
    async () => connection.addTrack(track('t2')),
    async () => connection.addTransceiver('audio'),
    async () => connection.createDataChannel('call'),
  ]) {
    await expect(refused()).rejects.toThrow('peerconnection is closed');
  }
  await settled();
  expect(asked.map(([member]) => member)).toEqual(['peerConnectionCreate', 'peerConnectionClose']);
});

it('leaves a line out that older phones do not understand, and no other', async () => {
  answers.peerConnectionSetRemoteDescription = (_: string, sdp: object) => ({ sdp });
  const connection = new NativePeerConnection();
  const lines = ['v=0\r', 'a=extmap-allow-mixed\r', 'a=mid:0\r', 'a=extmap-allow-mixed', ''];
  await connection.setRemoteDescription({ type: 'answer', sdp: lines.join('\n') });
  expect(connection.remoteDescription?.sdp).toBe('v=0\r\na=mid:0\r\n');
});

it('turns what the phone reports into the usual events', () => {
  const connection = new NativePeerConnection();
  const told: string[] = [];
  for (const name of ['iceconnectionstatechange', 'connectionstatechange', 'track', 'icecandidate']) {
    connection.addEventListener(name, () => told.push(name));
  }
  const peerConnectionId = connection.id;
  const connected = { iceConnectionState: 'connected', peerConnectionState: 'connected' } as const;
  processStateEvent(connection, { peerConnectionId, type: 'iceconnectionstatechange', ...connected });
  processStateEvent(connection, { peerConnectionId, type: 'peerconnectionstatechange', ...connected });
  processStreamEvent(connection, { peerConnectionId, type: 'addtrack', track: { id: 'x', kind: 'audio' } });
  processIceCandidateEvent(connection, { peerConnectionId, candidate: null });
  expect(told).toEqual(['iceconnectionstatechange', 'connectionstatechange', 'track', 'icecandidate']);
  processStateEvent(connection, { peerConnectionId, type: 'signalingstatechange', signalingState: 'closed' });
  expect(NativePeerConnection.find(peerConnectionId)).toBeUndefined();
});

it('sends telephone keys in their usual length', async () => {
  const sender = new NativePeerConnection().addTrack(track('keys'));
  await sender.dtmf?.insertDTMF('12', 0, 0);
  expect(asked.at(-1)?.at(-1)).toEqual({ tones: '12', durationMsecs: 100, interToneGapMsecs: 70 });
});

it('a description of an unknown type is refused', () => {
  expect(() => toSessionDescription({ type: 'offer ', sdp: 'v=0' })).toThrow(
    'invalid RTCSessionDescription type',
  );
  expect(toSessionDescription({ type: 'offer' })).toBeNull();
});

it('a stream ends with its last live track, and the phone forgets it once', async () => {
  const [sound, picture] = [track('s1'), track('v1', 'video')];
  const stream = new NativeMediaStream([sound]);
  stream.addTracks([picture]);
  sound.stop();
  expect(stream.active).toBe(true);
  picture.stop();
  expect(stream.active).toBe(false);
  expect(() => stream.addTracks([track('s2')])).toThrow('Cannot add tracks to an inactive stream');
  await settled();
  const ofStream = asked.filter(([member]) => member.startsWith('mediaStream')).map(([member]) => member);
  expect(ofStream).toEqual(['mediaStreamCreate', 'mediaStreamAddTrack', 'mediaStreamRelease']);
});

it('the phone hears nothing of a stream that it has made itself', async () => {
  NativeMediaStream.create({ id: 'own', audioTracks: { a: { id: 'a', kind: 'audio' } } });
  await settled();
  expect(asked).toEqual([]);
});

it('of the places of a picture, the phone gets the first and the last', async () => {
  vi.stubGlobal('requestAnimationFrame', () => 0);
  const element = document.createElement('div');
  const renderer = new NativeVideoRenderer({ element, debugName: 'tile', onPlaying: () => {} });
  await renderer.changeTrack(track('picture', 'video'));
  await settled();
  asked.length = 0;
  const place = (x: number) => ({
    x,
    y: 0,
    width: 9,
    height: 9,
    visible: true,
    mirror: false,
    zIndex: 0,
    objectFit: 'cover',
    opacity: 1,
    borderWidth: 0,
  });
  for (const x of [1, 2, 3]) void renderer.sendPosition(place(x));
  await settled();
  expect(asked.map(([, , position]) => (position as { x: number }).x)).toEqual([1, 3]);
  vi.unstubAllGlobals();
});
