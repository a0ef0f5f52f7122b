import { describe, expect, it } from 'vitest';
import type { CallStatsSample, ParticipantStatusUpdate, StreamStatsSample } from '../contract/webrtc';
import { CallStatus } from './call-status';
import { computeMuteWarning, type OwnSide, ownStatus } from './own-status';
import { defaultParticipantStatus, toldStatus } from './participant-status';
import { statisticsReport } from './statistics-report';

const now = 100_000;

describe('the status of a participant', () => {
  const follow = (status: CallStatus) => {
    const updates: ParticipantStatusUpdate[] = [];
    status.observe().subscribe((update) => updates.push(update));
    return updates;
  };

  it('comes whole at first, then only with its changes', () => {
    const status = new CallStatus();
    status.updateParticipantStatus(1, { mute: true });
    const updates = follow(status);
    status.updateParticipantStatus(1, { mute: true });
    status.updateParticipantStatus(1, { attention: true, volume: undefined });
    expect(updates).toEqual([
      { dcId: 1, update: { ...defaultParticipantStatus, mute: true } },
      { dcId: 1, update: { attention: true } },
    ]);
  });

  it('is told by the participants, who call themselves 0', () => {
    const status = new CallStatus();
    status.updateParticipantStatus(1, { attention: true });
    const updates = follow(status).splice(1);
    status.observe().subscribe((update) => updates.push(update));
    updates.length = 0;
    status.take({ type: 'Muted', participant: 0 }, 1, now);
    status.take({ type: 'EmotionDisplay', sender: 7, emotion: 2 }, 1, now);
    status.take({ type: 'SetParticipantLocalVolume', participant: 7, volume: 0 }, 0, now);
    status.take({ type: 'ResetStatus', sourceId: 0, updates: [{ type: 'Unmute', participant: 0 }] }, 1, now);
    expect(updates).toEqual([
      { dcId: 1, update: { mute: true } },
      { dcId: 7, update: { ...defaultParticipantStatus, emotion: { emotion: 2, time: now } } },
      { dcId: 7, update: { volumeOverwrite: 0 } },
      { dcId: 1, update: { attention: false, mute: false } },
    ]);
  });

  it('is not kept for numbers without end, nor are texts', () => {
    const status = new CallStatus();
    const text = { type: 'RttMessage', sender: 0, timestamp: 1, finished: true, text: 'Hi' } as const;
    for (let number = 1; number <= 2000; number++) {
      status.take({ type: 'Muted', participant: number }, 1, now);
      status.take({ ...text, messageId: number }, 1, now);
    }
    const texts: number[] = [];
    status.observeTexts().subscribe(({ messageId }) => texts.push(messageId));
    expect([follow(status).length, texts.length, texts.at(-1)]).toEqual([500, 1000, 2000]);
  });
});

it('participants tell how well they are connected, and a server that of all but the user', () => {
  const qualities = [{ sourceId: 7, status: 2, quality: 3 }];
  const toldBy = (sender: number) =>
    toldStatus({ type: 'ConnectionQualityInfo', ownQuality: 1, qualities }, sender, now).map(
      ({ dcId, status }) => [dcId, status.rtpUplinkQuality],
    );
  expect(toldBy(1)).toEqual([
    [1, 'Excellent'],
    [7, 'Poor'],
  ]);
  expect(toldBy(0)).toEqual([[7, 'Poor']]);
});

describe('the own status', () => {
  const quiet: OwnSide = {
    level: 0,
    mute: false,
    audioSince: now - 5000,
    sending: true,
    connection: 'Connected',
    downlink: 'Good',
    uplink: 'Good',
  };

  it.each<[string, Partial<OwnSide>, boolean, boolean]>([
    ['silence', {}, false, false],
    ['a noise', { level: 0.01 }, true, false],
    ['speech', { level: 0.3 }, true, true],
  ])('tells %s', (_, own, volumeDetected, speakingDetected) => {
    expect(ownStatus({}, { ...quiet, ...own }, now)).toMatchObject({ volumeDetected, speakingDetected });
  });

  it('remembers what was heard, until there is another microphone', () => {
    const heard = ownStatus({}, { ...quiet, level: 0.3 }, now);
    expect(ownStatus(heard, quiet, now)).toMatchObject({ volumeDetected: true, speakingDetected: true });
    const lastInputChange = now - 10;
    expect(ownStatus(heard, { ...quiet, lastInputChange }, now)).toMatchObject({
      audioOpenSince: lastInputChange,
      volumeDetected: false,
      speakingDetected: false,
    });
  });

  it('waits anew for a sound when the call goes on after a hold', () => {
    const held = ownStatus(
      ownStatus({}, { ...quiet, level: 0.3 }, now),
      { ...quiet, level: undefined, sending: false },
      now,
    );
    const resumed = ownStatus(held, quiet, now + 300);
    expect(resumed).toMatchObject({ muteWarning: 'None' });
    expect(ownStatus(resumed, quiet, now + 2500)).toMatchObject({ muteWarning: 'NoAudio' });
  });

  it('forgets what was heard when the microphone is gone', () => {
    const heard = ownStatus({}, { ...quiet, level: 0.3 }, now);
    expect(ownStatus(heard, { ...quiet, level: undefined }, now)).toMatchObject({ muteWarning: 'NoAudio' });
  });

  it.each([
    ['nothing heard', { audioOpenSince: now - 1801 }, 'NoAudio'],
    ['nothing heard yet', { audioOpenSince: now - 1800 }, 'None'],
    ['heard', { audioOpenSince: now - 9000, volumeDetected: true }, 'None'],
    ['not heard by anybody', { audioOpenSince: now - 9000, sendingLocalAudio: false }, 'None'],
    ['speaks while muted', { ...muted(2001), speakingDetected: true }, 'SpeakingWhileMute'],
    ['has just been muted', { ...muted(2000), speakingDetected: true }, 'None'],
    ['silent while muted', muted(9000), 'None'],
  ])('%s: %s gives the warning %s', (_, status, warning) => {
    expect(computeMuteWarning({ sendingLocalAudio: true, ...status }, now).muteWarning).toBe(warning);
  });
});

function muted(since: number) {
  return { localMute: true, lastMuteChange: now - since, audioOpenSince: now - 60_000 };
}

it('the server hears what has changed since the last report', () => {
  const stream = (fields: Partial<StreamStatsSample>): StreamStatsSample => ({
    mid: '0',
    streamType: 'audio',
    ssrc: 5,
    timestampInFractionalMsecSinceEpoch: now,
    jitterSecValues: [],
    rawStats: [],
    ...fields,
  });
  const sample = (inbound: StreamStatsSample): CallStatsSample => ({
    timestampInFractionalMsecSinceEpoch: now,
    webrtcCallId: 1,
    callId: '5_0',
    endPointId: 'e',
    inboundStats: new Map([['audio of all', inbound]]),
    outboundStats: new Map(),
  });
  const first = sample(stream({ packetsReceived: 100, packetsLost: 2 }));
  const next = (fields: Partial<StreamStatsSample>) =>
    statisticsReport(sample(stream(fields)), first).callStreamStatistics?.get(0);
  expect(next({ packetsReceived: 150, packetsLost: 2, jitterSecAvg: 0.0031 })).toMatchObject({
    goodPackets: 50,
    lostPackets: 0,
    meanJitterUsecs: 3100,
  });
  expect(next({ ssrc: 6, packetsReceived: 30 })).toMatchObject({ goodPackets: 30 });
});
