/*
 * Checks, against a real WebRTC offer, that a seat left in the middle of answering sends no
 * signal.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { RTCPeerConnection } from 'werift';
import { systemClock } from '#foundation/clock';
import { Seat } from './seat';

it('says nothing more to a phone that has left before it could be answered', async () => {
  const phone = new RTCPeerConnection({ iceUseDefaultStunServer: false });
  phone.addTransceiver('audio');
  const { sdp } = await phone.createOffer();
  const [leaving, staying] = [vi.fn(), vi.fn()];
  // Both seats get the same offer, and the one that stays shows when an answer would have been
  // due.
  const seats = [leaving, staying].map((signal) => {
    const seat = new Seat({
      clock: systemClock,
      participantId: '2',
      signal,
      onMessage: () => {},
      onPictures: () => {},
    });
    // `answer` ignores an offer that neither has nor announces candidates, so one is added.
    seat.answer({ sdp: `${sdp}a=candidate:1 1 udp 1 127.0.0.1 9 typ host\r\n` });
    return seat;
  });
  // Both have begun, and nobody is done.
  await setImmediate();
  seats[0]!.leave();
  await vi.waitFor(() => expect(staying).toHaveBeenCalled());
  expect(leaving).not.toHaveBeenCalled();
  seats[1]!.leave();
  await phone.close();
});
