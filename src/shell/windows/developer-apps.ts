import { inject } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { analyserApp, developerApps } from '../apps/developer-apps';

/** Our own tools, where nobody else works. Reports are also read where the server is ours. */
export function addDeveloperApps(): void {
  const registry = inject(TypeRegistryService);
  const texts = inject(TranslateService) as LoadedTranslateService;
  registry.addAppType(analyserApp);
  if (environment.production && !environment.experimentalFeatures) return;
  for (const name of ['Development', 'Experiments']) texts.addToTranslationKeyWhitelist(name);
  for (const { name, type } of developerApps) {
    texts.addToTranslationKeyWhitelist(name);
    if (!registry.getAppType(type.name)) registry.addAppType(type);
  }
}
