// @vitest-environment node
import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { CallParty, ParticipantInfo } from '#api/messages/call-signals';
import {
  type Call,
  type CallList,
  createCall,
  createParty,
  noActions,
} from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { TestHost } from '#foundation/messaging/testing';
import { activeCallDescription, applySplitScreenParticipants } from '../contract/active-call';
import type { AllCallMedia, CallMedia, MediaTrackInfo, WebRtcMediaState } from '../contract/media';
import type { ParticipantStatusUpdate, RttMessageEntry } from '../contract/webrtc';
import { participantStreams } from '../media/track-records';
import { ActiveCallServiceImpl } from './active-call-service';
import { participantsOf } from './participants';

const call = createCall({
  callId: '17_0',
  webrtcCallId: 3,
  status: 'Open',
  callActionInfo: noActions,
  silenced: false,
  caller: createParty({ me: true, caller: true, displayName: 'Anna' }),
  callee: createParty({ displayName: 'Bert' }),
  calls: [],
  onThisDevice: true,
  serverTimeDelta: 0,
  closeTime: 0,
  startClientTime: 0,
  openClientTime: 0,
});

const track = (fields: Partial<MediaTrackInfo>): MediaTrackInfo => ({
  local: false,
  kind: 'Video',
  trackId: `${fields.kind}`,
  trackKind: 'video',
  direction: 'SendRecv',
  track: { kind: 'video', readyState: 'live', stop() {} } as unknown as MediaStreamTrack,
  ...fields,
});

const stream = (participantId: string) =>
  participantStreams(
    { participantId, me: false, local: false },
    { video: track({}), screen: track({ kind: 'Screen' }) },
  );

function mediaWith(remote: Partial<WebRtcMediaState>): CallMedia {
  const own = track({ local: true, kind: 'Audio', trackKind: 'audio' });
  return {
    local: {
      state: { type: 'Audio', mute: false, playingAnnouncement: false },
      stream: { type: 'Audio', mute: false, screenShareAudio: false, audio: own },
    },
    remote: {
      state: { type: 'Video', hold: false, mute: false, ringing: false },
      media: {
        conference: false,
        streams: [stream('1')],
        streamDescriptorPerMid: new Map(),
        remoteParticipants: new Map(),
        ...remote,
      },
    },
  };
}

const brief = (media?: CallMedia, of: Call = call) => {
  const { me, others } = participantsOf(of, media);
  return [me, ...others].map(
    (one) => `${one?.id} ${one?.callParty.displayName}: ${one?.mediaTracks?.kind ?? 'nothing'}`,
  );
};

const info = (displayName: string, me = false) =>
  ParticipantInfo.of({ me, party: CallParty.of({ preferredDisplayName: displayName }) });

describe('who takes part', () => {
  it.each<[string, CallMedia | undefined, string[]]>([
    ['in a talk', mediaWith({}), ['0 Anna: Audio', '1 Bert: ScreenVideo']],
    ['in a talk on another phone', undefined, ['0 Anna: nothing', '1 Bert: nothing']],
    [
      'in a conference',
      mediaWith({
        conference: true,
        streams: [stream('5')],
        remoteParticipants: new Map([
          ['4', info('Anna', true)],
          ['5', info('Clara')],
          ['6', info('David')],
        ]),
      }),
      ['0 Anna: Audio', '5 Clara: ScreenVideo', '6 David: nothing'],
    ],
  ])('%s', (_, media, expected) => {
    expect(brief(media)).toEqual(expected);
  });

  it('can have a tile of its own for a shared screen', () => {
    const { others } = applySplitScreenParticipants(participantsOf(call, mediaWith({})));
    expect(others.map(({ id, mediaTracks }) => [id, mediaTracks?.kind])).toEqual([
      ['1', 'Video'],
      ['1-screen', 'Screen'],
    ]);
  });
});

describe('a call, seen from another window', () => {
  let host: TestHost;
  afterEach(() => host.close());

  function setUp() {
    host = new TestHost();
    const updates = new Subject<ParticipantStatusUpdate>();
    const allCallMedia = new DataEventDispatcher<AllCallMedia>({ callMedia: new Map([[3, mediaWith({})]]) });
    const ownActiveCalls = new DataEventDispatcher<CallList>({ serverTime: 0, localTime: 0, calls: [call] });
    const service = new ActiveCallServiceImpl(
      { observeParticipantStatus: () => updates, observeRttMessages: () => new Subject<RttMessageEntry>() },
      { observeOwnGroupCallById: () => new BehaviorSubject(call), ownActiveCalls, canConnect: () => true },
      { allCallMedia },
    );
    const followed = vi.spyOn(service, 'observeActiveCallParticipantsNoStream');
    createIpcServer(host.open('Call').ipc, service, activeCallDescription);
    const client = createIpcClient('Call', host.open('Tq').ipc, activeCallDescription);
    return { updates, client, followed };
  }

  it('has its participants without their live tracks', async () => {
    const { client } = setUp();
    const seen = vi.fn();
    client.observeActiveCallParticipants('17_0').subscribe(seen);
    await vi.waitFor(() => expect(seen).toHaveBeenCalledOnce());
    const { track: _, ...screen } = track({ kind: 'Screen' });
    expect(seen.mock.lastCall?.[0].others[0].mediaTracks.screen).toEqual(screen);
  });

  it('tells how everybody is doing, once for each change', async () => {
    const { updates, client } = setUp();
    const seen = vi.fn();
    client.observeActiveCallParticipantStatuses('17_0').subscribe(seen);
    await vi.waitFor(() => expect(updates.observed).toBe(true));
    for (const update of [{ mute: true }, { attention: true }, { attention: true }]) {
      updates.next({ dcId: 1, update });
    }
    await vi.waitFor(() =>
      expect(seen.mock.lastCall?.[0].get('1')).toMatchObject({ mute: true, attention: true }),
    );
    expect(seen.mock.lastCall?.[0].get('0')).toMatchObject({ mute: false, volumeOverwrite: 127 });
    expect(seen).toHaveBeenCalledTimes(3);
  });

  it('is followed once for all who look at it, and anew after one has left', async () => {
    const { client, followed } = setUp();
    const look = () => {
      const seen = vi.fn();
      const subscription = client.observeActiveCallParticipants('17_0').subscribe(seen);
      return { seen, leave: () => subscription.unsubscribe() };
    };
    const first = look();
    await vi.waitFor(() => expect(first.seen).toHaveBeenCalledOnce());
    expect(look().seen).toHaveBeenCalledOnce();
    expect(followed).toHaveBeenCalledOnce();
    first.leave();
    look();
    await vi.waitFor(() => expect(followed).toHaveBeenCalledTimes(2));
  });
});
