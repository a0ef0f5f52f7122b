import type { ActiveCallParticipant } from '#features/webrtc/contract/active-call';
import type { MediaTrackInfo } from '#features/webrtc/contract/media';
import type { ActiveCallParticipantStatus } from '#features/webrtc/contract/webrtc';
import { partyName } from '../shared/call-state';

export const nameOfParticipant = ({ callParty }: ActiveCallParticipant): string => partyName(callParty);

/** The screen first, as it is what the others are to look at. */
export function picturesOf({ mediaTracks }: ActiveCallParticipant): readonly MediaTrackInfo[] {
  const { screen, screenVisible, video, videoVisible } = mediaTracks ?? {};
  return [screenVisible ? screen : undefined, videoVisible ? video : undefined].filter((track) => !!track);
}

/** As loud as the others: what a participant has who was never turned down. */
export const volumeOverrideDefaultValue = 127;

export const isTurnedDown = (status: ActiveCallParticipantStatus | undefined) =>
  status?.volumeOverwrite === 0;

const ownSpeaking = 0.1;
const speaking = 65;
const silent = 127;

/** From 0, the loudest, to 127; somebody who was never heard of has a 0, too, which no voice reaches. */
export const volumeOf = ({ volume }: ActiveCallParticipantStatus): number => volume || silent;

/** Into the microphone, whoever hears it. */
export const speaksHere = ({ localAudioLevel = 0 }: ActiveCallParticipantStatus) =>
  localAudioLevel > ownSpeaking;

export const isSpeaking = (status: ActiveCallParticipantStatus, isMe: boolean): boolean =>
  isMe ? !status.localMute && speaksHere(status) : volumeOf(status) < speaking;
