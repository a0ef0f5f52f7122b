import type { Call, ParticipantDisplay } from '#features/calls/contract/call-model';
import { otherParty, ownParty, partyOfWebRtc } from '#features/calls/contract/call-model';
import type { PartyPresenter } from '#features/calls/shared/names-of-parties';
import { otherParticipant } from '../connection/remote-media';
import type {
  ActiveCallParticipant,
  ActiveCallParticipants,
  ParticipantPermissions,
} from '../contract/active-call';
import type { CallMedia, ParticipantStreams, WebRtcMediaState } from '../contract/media';
import type { ActiveCallParticipantStatus } from '../contract/webrtc';
import { participantStreams, participantWithoutMedia, remoteWithoutMedia } from '../media/track-records';
import { silhouetteVideo } from './silhouette-video';

const noPermissions: ParticipantPermissions = {
  requestAttentionAllowed: false,
  speakAllowed: false,
  videoAllowed: false,
  screenShareAllowed: false,
  remoteControlOfferAllowed: false,
  remoteControlRequestAllowed: false,
};

const defaultPermissions: ParticipantPermissions = {
  ...noPermissions,
  speakAllowed: true,
  videoAllowed: true,
  screenShareAllowed: true,
};

/** Who takes part, and what each of them sends. A call on another phone has the people, but no media. */
export function participantsOf(
  call: Call,
  media: CallMedia | undefined,
  present: PartyPresenter = (party) => party,
): ActiveCallParticipants {
  const remote = media?.remote?.media;
  const own = ownParty(call);
  return {
    me: own && {
      id: '0',
      dataChannelTargetId: 0,
      callParty: own,
      permissions: defaultPermissions,
      mediaTracks: ownStreams(media),
    },
    others: remote?.conference ? membersOf(remote, call, present) : theOther(remote, call),
    remoteMediaStreams: remote,
  };
}

function ownStreams(media: CallMedia | undefined): ParticipantStreams | undefined {
  const { audio, video, screen } = media?.local?.stream ?? {};
  if (!audio) return undefined;
  return participantStreams({ participantId: '0', me: true, local: true }, { audio, video, screen });
}

function theOther(remote: WebRtcMediaState | undefined, call: Call): ActiveCallParticipant[] {
  const callParty = otherParty(call);
  return callParty ? [remoteParticipant(otherParticipant, callParty, remote)] : [];
}

function membersOf(
  remote: WebRtcMediaState,
  { callId }: Call,
  present: PartyPresenter,
): ActiveCallParticipant[] {
  return [...remote.remoteParticipants].flatMap(([id, { me, party }]) => {
    if (me || id === '0' || !party) return [];
    const display = partyOfWebRtc(party, { me: false, caller: false, callId, status: 'Open' });
    return [remoteParticipant(id, present(display), remote)];
  });
}

function remoteParticipant(
  id: string,
  callParty: ParticipantDisplay,
  remote: WebRtcMediaState | undefined,
): ActiveCallParticipant {
  const number = Number(id);
  return {
    id,
    dataChannelTargetId: Number.isInteger(number) ? number : undefined,
    callParty,
    permissions: defaultPermissions,
    mediaTracks: remote?.streams.find(({ participantId }) => participantId === id),
  };
}

/** For other windows, which can show who sends what, but play nothing. */
export function participantsWithoutMedia(participants: ActiveCallParticipants): ActiveCallParticipants {
  const { me, others, remoteMediaStreams } = participants;
  const strip = (participant: ActiveCallParticipant): ActiveCallParticipant => ({
    ...participant,
    mediaTracks: participant.mediaTracks && participantWithoutMedia(participant.mediaTracks),
  });
  return {
    me: me && strip(me),
    others: others.map(strip),
    remoteMediaStreams: remoteMediaStreams && remoteWithoutMedia(remoteMediaStreams),
  };
}

/** For screens that give a shared screen a tile of its own, beside that of the person. */
export function applySplitScreenParticipants(participants: ActiveCallParticipants): ActiveCallParticipants {
  const others = participants.others.flatMap((participant) => {
    const { mediaTracks, id } = participant;
    if (!mediaTracks?.screen || !mediaTracks.screenVisible) return [participant];
    const { audio, video, screen, ...who } = mediaTracks;
    return [
      { ...participant, mediaTracks: participantStreams(who, { audio, video }) },
      { ...participant, id: `${id}-screen`, mediaTracks: participantStreams(who, { screen }) },
    ];
  });
  return { ...participants, others };
}

/** From 0 to 1, however the level was told. */
export function computedOutboundAudioLevel({ localAudioLevel, volume }: ActiveCallParticipantStatus): number {
  if (localAudioLevel !== undefined) return localAudioLevel;
  return volume === undefined ? 0 : Math.max(0, Math.min(1, (127 - volume) / 128));
}

/** Somebody without a call, for the guided tour and for samples; with a moving picture if need be. */
export function callPartyDisplayToActiveCallParticipantData(
  id: string,
  callParty: ParticipantDisplay,
  fakeVideo = false,
): ActiveCallParticipant {
  return {
    id,
    callParty,
    permissions: defaultPermissions,
    mediaTracks: fakeVideo ? fakeStreams(id) : undefined,
  };
}

function fakeStreams(participantId: string): ParticipantStreams {
  return participantStreams({ participantId, me: false, local: false }, { video: silhouetteVideo() });
}
