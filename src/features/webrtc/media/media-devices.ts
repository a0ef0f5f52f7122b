import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type MediaDevice, MediaDeviceService, type UserMediaDevices } from '../contract/media';

const log = getLogger('MediaDeviceService');

/** Absent on pages that were not loaded over https. */
export const platformDevices = () => navigator.mediaDevices as MediaDevices | undefined;

export class MediaDeviceServiceImpl extends MediaDeviceService {
  readonly devices = new DataEventDispatcher<UserMediaDevices>(describeDevices(undefined));

  constructor() {
    super();
    platformDevices()?.addEventListener('devicechange', () => this.reenumerateAfterOpen());
    void this.reenumerateAfterOpen();
    void this.followPermission();
  }

  async reenumerateAfterOpen(): Promise<void> {
    try {
      const found = await platformDevices()?.enumerateDevices();
      this.devices.triggerIfChanged(describeDevices(found));
    } catch (error) {
      log.reason('The devices could not be listed', error)();
    }
  }

  async checkAndAskBrowserMicPermission(): Promise<void> {
    if ((await microphonePermission())?.state !== 'prompt') return;
    const stream = await platformDevices()?.getUserMedia({ audio: true });
    for (const track of stream?.getTracks() ?? []) track.stop();
    await this.reenumerateAfterOpen();
  }

  /** Whoever allows the microphone in the browser's own settings is told its name, and can be heard. */
  private async followPermission(): Promise<void> {
    const permission = await microphonePermission();
    if (permission) permission.onchange = () => this.reenumerateAfterOpen();
  }
}

/** Not every browser tells. */
const microphonePermission = (): Promise<PermissionStatus | undefined> =>
  Promise.resolve(navigator.permissions?.query({ name: 'microphone' })).catch(() => undefined);

function describeDevices(found: readonly MediaDeviceInfo[] | undefined): UserMediaDevices {
  const platform = platformDevices();
  const supported = platform?.getSupportedConstraints();
  const all = (found ?? []).map(toMediaDevice);
  const ofKind = (kind: MediaDeviceKind) => all.filter((device) => device.kind === kind);
  const canCapture = !!platform?.getUserMedia && 'RTCPeerConnection' in globalThis;
  const camera = canCapture && ofKind('videoinput').length > 0;
  return {
    enumerated: !!found,
    audioInputs: ofKind('audioinput'),
    audioOutputs: ofKind('audiooutput'),
    videoInputs: ofKind('videoinput'),
    // Without a microphone one can still listen.
    audioSupport: canCapture,
    videoSupport: camera,
    videoStartCallSupport: camera,
    screenSupport: canCapture && !!platform?.getDisplayMedia,
    audioInputAutoGainControl: !!supported?.autoGainControl,
    audioInputEchoCancellation: !!supported?.echoCancellation,
    audioInputNoiseSuppression: !!supported?.noiseSuppression,
  };
}

function toMediaDevice({ deviceId, groupId, label, kind }: MediaDeviceInfo): MediaDevice {
  return {
    deviceId,
    groupId,
    label,
    kind,
    defaultDevice: ['', 'default', 'communications'].includes(deviceId),
  };
}
