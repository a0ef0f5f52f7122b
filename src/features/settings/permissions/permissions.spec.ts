import { expect, it } from 'vitest';
import { permissionOf, permissionsByFeature } from './permissions';

const rerequest = async () => {};
const openSettings = async () => {};

it('lists what each feature still lacks, and nothing that the platform does not know', () => {
  const notifications = permissionOf('notifications', 'Unknown', { rerequest });
  const camera = permissionOf('camera', 'Denied', { rerequest });
  expect(permissionsByFeature([])).toEqual([]);
  expect(permissionsByFeature([camera, permissionOf('microphone', 'Granted', {}), notifications])).toEqual([
    { feature: 'BasicAppFunctionality', unmet: [notifications] },
    { feature: 'MakeReceiveAudioCalls', unmet: [] },
    { feature: 'MakeReceiveVideoCalls', unmet: [camera] },
  ]);
});

it('asks only once, and only where the system has a question', () => {
  const all = { rerequest, openSettings };
  expect(permissionOf('camera', 'Unknown', all)).toMatchObject({ canRerequest: true, canOpenSettings: true });
  expect(permissionOf('camera', 'Denied', all).canRerequest).toBe(false);
  expect(permissionOf('screen', 'Unknown', { openSettings }).canRerequest).toBe(false);
});
