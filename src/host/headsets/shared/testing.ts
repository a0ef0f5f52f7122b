import { vi } from 'vitest';
import type { HeadsetIntegrationService, MediaDevice } from '../../contract/headsets';

const audioDevice = (deviceId: string, label: string): MediaDevice => ({
  deviceId,
  label,
  defaultDevice: deviceId === 'default',
});

/** Microphones and speakers as a window lists them; the system's default device bears the name of a real one. */
export function tellOfAudio(driver: HeadsetIntegrationService, ...names: readonly string[]): Promise<void> {
  const devices = (kind: string) => [
    audioDevice('default', `Default - ${names[0]}`),
    ...names.map((name, index) => audioDevice(`${kind}${index + 1}`, `Headset (${name})`)),
  ];
  return driver.updateMediaDevices(devices('in'), devices('out'));
}

/** What the user presses, in order. */
export function pressedButtons(driver: HeadsetIntegrationService): () => string[] {
  const pressed: string[] = [];
  driver.onHeadsetAction.on(({ headsetActionType }) => pressed.push(headsetActionType));
  return () => pressed.splice(0);
}

/** Lets everything happen that needs no time. */
export const settle = () => vi.advanceTimersByTimeAsync(0);
