import type { SettingOption } from '#features/settings/shared/setting-controls.component';
import { getSinkId, type MediaDevice } from '#features/webrtc/contract/media';

/** The devices of one kind. The first option follows the system, and names its choice where browsers tell. */
export function deviceOptions(devices: readonly MediaDevice[] = []): readonly SettingOption<string>[] {
  const usual = devices.find(({ defaultDevice, label }) => defaultDevice && label);
  return [
    { value: '', label: usual?.label, labelKey: usual ? undefined : 'settings.audio.systemDevice' },
    ...devices
      .filter(({ defaultDevice }) => !defaultDevice)
      .map((device) => ({ value: getSinkId(device), label: device.label || device.deviceId })),
  ];
}
