import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { type AudioSources, summarizeAudio } from './audio-summary';

const device = (deviceId: string, label: string) => ({ deviceId, label });

function sourcesWith(voiceBoxOutputDeviceType: 'Call' | 'Notification'): AudioSources {
  const audioInputs = [device('mic', 'Desk microphone')];
  const audioOutputs = [device('box', 'Loudspeaker'), device('ear', 'Earpiece')];
  const usual = {
    configId: 'custom_-1',
    label: ' ',
    custom: true,
    inputDeviceId: '',
    outputDeviceId: 'gone',
  };
  const headset = {
    configId: 'headset_7',
    headsetId: '7',
    custom: false,
    label: 'Talk 3 ',
    extendedLabel: ' left',
    inputDeviceId: 'mic',
    outputDeviceId: 'ear',
  };
  return {
    configs: {
      configs: new DataEventDispatcher([usual, headset]),
      selectedConfig: new DataEventDispatcher(headset),
    },
    calls: {
      availableCallDeviceSettings: new DataEventDispatcher({
        userMediaDevices: { audioInputs, audioOutputs },
      }),
      availableAudioDevices: new DataEventDispatcher({ audioInputs, audioOutputs }),
    },
    sounds: {
      audioNotificationSettings: new DataEventDispatcher({
        audioNotificationOutputDeviceId: 'box',
        voiceBoxOutputDeviceType,
      }),
    },
  } as unknown as AudioSources;
}

it('names each device with its id, also the usual one and one that is gone', () => {
  expect(summarizeAudio(sourcesWith('Call'))).toEqual({
    currentAudioConfig: {
      id: 'headset_7',
      label: 'Headset Talk 3 / left',
      inputDevice: 'Desk microphone (mic)',
      outputDevice: 'Earpiece (ear)',
      headsetId: '7',
    },
    otherAudioConfigs: [
      { id: 'custom_-1', label: 'Custom', inputDevice: 'default (no device id)', outputDevice: ' (gone)' },
    ],
    availableInputDevices: ['Desk microphone (mic)'],
    availableOutputDevices: ['Loudspeaker (box)', 'Earpiece (ear)'],
    notificationOutputDevice: 'Loudspeaker (box)',
    voiceboxOutputDevice: 'Earpiece (ear)',
  });
  expect(summarizeAudio(sourcesWith('Notification')).voiceboxOutputDevice).toBe('Loudspeaker (box)');
});
