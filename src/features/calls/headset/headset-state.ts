import { type AllCallMedia, getSinkId } from '#features/webrtc/contract/media';
import type { HeadsetInfo } from '#host/contract/headsets';
import type { CallDeviceSettings } from '../contract/call-control-settings';
import type { Call } from '../contract/call-model';

/** What the headset is told of the calls. */
export interface AppHeadsetState {
  readonly activeHeadsetId?: string;
  readonly callOpen: boolean;
  readonly listenForOffhook: boolean;
  readonly ringing: boolean;
  readonly silencedRinging: boolean;
  readonly mute: boolean;
  readonly localHold: boolean;
}

export const idleHeadset: AppHeadsetState = {
  callOpen: false,
  listenForOffhook: false,
  ringing: false,
  silencedRinging: false,
  mute: false,
  localHold: false,
};

/** The headset that is both microphone and speaker. */
export function findSelectedHeadset(
  headsets: readonly HeadsetInfo[],
  { audioInputDevice, audioOutputDevice }: Partial<CallDeviceSettings> = {},
): HeadsetInfo | undefined {
  const [input, output] = [getSinkId(audioInputDevice), getSinkId(audioOutputDevice)];
  if (!input || !output) return undefined;
  return headsets.find(
    ({ audioInputDeviceId, audioOutputDeviceId }) =>
      audioInputDeviceId === input && audioOutputDeviceId === output,
  );
}

/** Sound flows, a tone is played, or somebody waits on hold. */
export function isLocalOrRemoteOpen(calls: readonly Call[], media: AllCallMedia | undefined): boolean {
  const { currentUserMediaConsumerId: id, callMedia } = media ?? {};
  const { local, remote } = (id !== undefined && callMedia?.get(id)) || {};
  return (
    calls.some(({ callActionInfo }) => callActionInfo.localHold) ||
    !!local?.state.type ||
    !!local?.state.playingAnnouncement ||
    !!remote?.state.type ||
    !!remote?.state.ringing
  );
}
