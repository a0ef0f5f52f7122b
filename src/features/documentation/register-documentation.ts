import { inject } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { documentationApp, documentationTocApp, openDocumentation } from './contract/documentation-app';
import { chapterLinkPopup } from './render/chapter-link-popup';

/** For windows that can show the handbook, also when a link leads to it. */
export function registerDocumentation(): void {
  inject(TypeRegistryService).addAppType(documentationApp, documentationTocApp, chapterLinkPopup);
  const layout = inject(LayoutManager);
  inject(AppFromUrlOpenerService).registerCustomAppCreator(documentationApp.name, async (query) => {
    const [article, chapter] = ['article', 'chapter'].map((name) => query.get(name)?.trim() || undefined);
    await openDocumentation(layout, article, chapter);
    return ['article', 'chapter'];
  });
}
