/** Runs the driver of one maker in a thread of its own. */
import { getLogger } from '#foundation/contract/logging';
import { headsetIntegrationDescription } from '../contract/headsets';
import { serveFromWorker } from '../service-worker';
import { createSdkDriver, type SdkDriverStart } from './sdk-drivers';

await serveFromWorker(headsetIntegrationDescription, async (start: SdkDriverStart) => {
  const driver = await createSdkDriver(start, getLogger('Driver'));
  if (!driver) throw new Error(`The library of ${start.name} headsets does not work here`);
  return driver;
});
