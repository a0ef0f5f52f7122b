import { Injector, inject, runInInjectionContext } from '@angular/core';
import { showCallCards } from '#features/call-screens/show-call-cards';
import { ownTimelineSettings } from '#features/timeline/service/timeline-settings';
import type { AppType } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { developerApps } from '../apps/developer-apps';
import { frameOf } from '../areas/areas';
import { LayoutManagerImpl } from '../layout/layout-manager';
import { addDeveloperApps } from './developer-apps';

/** For developers: what `?devpage=` can name beside the pages that need no login. */
const samples: Readonly<Record<string, AppType>> = {
  ...Object.fromEntries(developerApps.map(({ page, type }) => [page, type])),
  calls: {
    name: 'CallSamples',
    load: () =>
      import('#features/webrtc/samples/calls.component').then((file) => file.WebRtcSamplesComponent),
  },
  timeline: {
    name: 'LongTimeline',
    load: () =>
      import('#features/timeline/samples/long-timeline.component').then((file) => file.LongTimelineComponent),
    createSettings: () => ownTimelineSettings('My', false),
  } as AppType,
};

export const wantedSamples = samples[new URLSearchParams(location.search).get('devpage') ?? ''];

/** Alone on the page, as the calls one is a phone of its own. */
export async function openSamples(type: AppType): Promise<void> {
  const injector = inject(Injector);
  const layout = inject(LayoutManagerImpl);
  inject(TypeRegistryService).addAppType(type);
  addDeveloperApps();
  for (const area of ['Center', 'Popup', 'PopupImportant'] as const) await layout.addArea(frameOf(area));
  // The one for calls shows them itself.
  if (type === samples.notifications || type === samples.misc) runInInjectionContext(injector, showCallCards);
  await layout.openApp('Center', 'samples', type);
  layout.markFullyLoaded();
}
