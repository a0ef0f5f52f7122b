import type { DataChannelMessage } from '#api/channel/messages';
import { EqualityHelper } from '#foundation/contract/equality';
import { qualityOfNumber } from '../connection/stats';
import type { ActiveCallParticipantStatus } from '../contract/webrtc';

type Status = ActiveCallParticipantStatus;

/** Of somebody who has not been heard of. */
export const defaultParticipantStatus: Status = {
  localAudioLevel: 0,
  localMute: false,
  sendingLocalAudio: false,
  volume: 0,
  volumeOverwrite: 127,
  attention: false,
  mute: false,
  requestingRemoteControl: false,
  muteWarning: 'None',
};

/** The new status, and what of it has changed: everything when there was none before. */
export function mergeStatus(
  previous: Status | undefined,
  news: Partial<Status>,
  replace = false,
): { readonly status: Status; readonly update?: Partial<Status> } {
  const stated = Object.entries(news).map(([name, value]) => [
    name,
    value ?? defaultParticipantStatus[name as keyof Status],
  ]);
  const status: Status = {
    ...defaultParticipantStatus,
    ...(replace ? {} : previous),
    ...Object.fromEntries(stated),
  };
  if (!previous) return { status, update: status };
  const names = Object.keys({ ...previous, ...status }) as (keyof Status)[];
  const changed = names.filter((name) => !EqualityHelper.equals(status[name], previous[name]));
  if (!changed.length) return { status: previous };
  return { status, update: Object.fromEntries(changed.map((name) => [name, status[name]])) };
}

export interface ToldStatus {
  readonly dcId: number;
  readonly status: Partial<Status>;
  readonly replace?: boolean;
}

/** What a message tells about participants. Whoever sends it calls itself 0 and is known here as `sender`. */
export function toldStatus(message: DataChannelMessage, sender: number, now: number): ToldStatus[] {
  const about = (participant: number, status: Partial<Status>) => [{ dcId: participant || sender, status }];
  switch (message.type) {
    case 'RaiseHand':
    case 'LowerHand':
      return about(message.participant, { attention: message.type === 'RaiseHand' });
    case 'Muted':
    case 'Unmute':
      return about(message.participant, { mute: message.type === 'Muted' });
    case 'ServerMuted':
    case 'ServerUnmuted':
      return about(message.participant, { silenced: message.type === 'ServerMuted' });
    case 'Volume':
      return about(message.participant, { volume: message.volume });
    case 'SetParticipantLocalVolume':
      return about(message.participant, { volumeOverwrite: message.volume });
    case 'EmotionDisplay':
      return about(message.sender, { emotion: { emotion: message.emotion, time: now } });
    case 'RequestControl':
    case 'RevokeControl':
      return about(message.controller, { requestingRemoteControl: message.type === 'RequestControl' });
    case 'ConnectionQualityInfo':
      // How the user's own sound arrives is measured here.
      return [{ sourceId: 0, quality: message.ownQuality }, ...message.qualities]
        .map(({ sourceId, quality }) => ({
          dcId: sourceId || sender,
          status: { rtpUplinkQuality: qualityOfNumber(quality) },
        }))
        .filter(({ dcId }) => dcId);
    case 'ResetStatus': {
      const updates = message.updates.flatMap((update) => toldStatus(update, sender, now));
      const status = Object.assign({}, ...updates.map((update) => update.status));
      return [{ dcId: message.sourceId || sender, status, replace: true }];
    }
    default:
      return [];
  }
}
