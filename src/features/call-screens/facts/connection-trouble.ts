import type { ParticipantStatuses } from '#features/webrtc/contract/active-call';

/** What keeps people from hearing each other well, as the name of a text about it. */
export type ConnectionTrouble = 'connectionFailed' | 'audioQuality.none' | 'audioQuality.bad';

/** How the others are doing means something only while the own line is up. */
export function connectionTrouble(statuses: ParticipantStatuses): ConnectionTrouble | undefined {
  const connection = statuses.get('0')?.rtpConnectionStatus;
  if (connection === 'Failed') return 'connectionFailed';
  if (connection !== 'Connected') return undefined;
  const qualities = [...statuses.values()].flatMap(({ rtpUplinkQuality, rtpDownlinkQuality }) => [
    rtpUplinkQuality,
    rtpDownlinkQuality,
  ]);
  if (qualities.includes('NoAudio')) return 'audioQuality.none';
  return qualities.includes('Poor') ? 'audioQuality.bad' : undefined;
}
