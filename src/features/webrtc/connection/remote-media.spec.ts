import { expect, it, vi } from 'vitest';
import { remoteMedia } from './remote-media';

const transceiver = (mid: string, currentDirection: string) =>
  ({ mid, currentDirection, receiver: { track: { id: mid, kind: 'video' } } }) as RTCRtpTransceiver;

it('the screen that the user shows leaves the far end its picture', () => {
  vi.stubGlobal('MediaStream', class {});
  const { streams } = remoteMedia([transceiver('1', 'sendrecv'), transceiver('2', 'sendonly')], {
    conference: false,
    streamDescriptorPerMid: new Map(),
    remoteParticipants: new Map(),
  });
  expect(streams.map(({ video }) => video?.mid)).toEqual(['1']);
  vi.unstubAllGlobals();
});
