import { inject } from '@angular/core';
import { frameOf } from '../areas/areas';
import type { AppType } from '../contract/layout';
import { TypeRegistryService } from '../contract/type-registry';
import { LayoutManagerImpl } from '../layout/layout-manager';

const samplesApp: AppType = {
  name: 'CallSamples',
  load: () => import('../../webrtc/samples/calls.component').then((file) => file.WebRtcSamplesComponent),
};

/** For developers: the page is a phone of its own, so nothing else here may be one. */
export async function openCallSamples(): Promise<void> {
  const layout = inject(LayoutManagerImpl);
  inject(TypeRegistryService).addAppType(samplesApp);
  await layout.addArea(frameOf('Center'));
  await layout.openApp('Center', 'samples', samplesApp);
  layout.markFullyLoaded();
}
