import { inject } from '@angular/core';
import { contactApp } from '#features/admin-organisation/contract/apps';
import { vcardScannerApp } from '#features/admin-organisation/contract/vcard-scanner';
import { callCenterDashboardApp } from '#features/callcenter/contract/apps';
import { GlobalSearchService } from '#features/people/contract/search';
import { IdGenerator } from '#foundation/contract/formats';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';

/** Where menus and keys of the desktop application lead, unless a feature has registered its own link. */
export function registerHostLinks(): void {
  const [layout, registry] = [inject(LayoutManager), inject(TypeRegistryService)];
  const search = inject(GlobalSearchService);
  const links = inject(AppFromUrlOpenerService);

  links.registerCustomAppCreator('GlobalSearch', async () => {
    search.focusGlobalSearch();
    return [];
  });

  links.registerCustomAppCreator('CallCenterDashboardApp', async () => {
    await layout.openApp('Center', 'app.callCenterDashboard', callCenterDashboardApp);
    return [];
  });

  links.registerCustomAppCreator('Contacts', async (query) => {
    const listType = query.get('list');
    const settings = { ...contactApp.createSettings!(), ...(listType && { filter: { listType } }) };
    const list = await layout.openApp('Center', 'app.contact.list', contactApp, settings);
    list?.searchTerm.set(query.get('search') ?? '');
    list?.focus();
    return ['search', 'list'];
  });

  links.registerCustomAppCreator('VcardScanner', async (query) => {
    const text = query.get('text') || undefined;
    await layout.openApp('Center', `vcard-scan-${IdGenerator.createId()}`, vcardScannerApp, { text });
    return ['text'];
  });

  links.registerCustomAppCreator('User', async (query) => {
    const id = Number(query.get('id'));
    const user = registry.getEntity('User')?.details?.({ selectedIds: [id], selectMode: 'View' });
    if (user && id > 0) await layout.openApp('Center', `UserDetails-${id}`, user.type, user.settings);
    return ['id'];
  });
}
