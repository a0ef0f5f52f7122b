import { expect, it } from 'vitest';
import { permissionsByFeature } from './permissions';

it('lists what each feature still lacks, and nothing that the platform does not know', () => {
  expect(permissionsByFeature({})).toEqual([]);
  expect(permissionsByFeature({ camera: 'Denied', microphone: 'Granted', notifications: 'Unknown' })).toEqual(
    [
      {
        feature: 'BasicAppFunctionality',
        unmet: [{ permissionKey: 'notifications', granted: false, canRerequest: true }],
      },
      { feature: 'MakeReceiveAudioCalls', unmet: [] },
      {
        feature: 'MakeReceiveVideoCalls',
        unmet: [{ permissionKey: 'camera', granted: false, canRerequest: false }],
      },
    ],
  );
});
