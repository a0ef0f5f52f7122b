import type { LoggedInUser } from '../../../../api/contract/connection';
import type { LayoutManager } from '../../contract/layout';
import type { NavigationEntry } from '../../contract/navigation';
import type { TypeRegistryService } from '../../contract/type-registry';
import type { AppFromUrlOpenerService } from '../../contract/url-apps';

export interface OwnEntriesSurroundings {
  readonly layout: LayoutManager;
  readonly registry: TypeRegistryService;
  readonly links: AppFromUrlOpenerService;
}

/** What the menu offers first: the user's own history and own entry among the users. */
export function ownEntries(
  { layout, registry, links }: OwnEntriesSurroundings,
  user: LoggedInUser | undefined,
): readonly NavigationEntry[] {
  const entries: NavigationEntry[] = [];
  if (registry.getAppType('Timeline')) {
    const clickHandler = () => void links.openAppFromUrl('?app=Timeline');
    entries.push({
      id: 'my.timeline',
      translationKey: 'my.timeline',
      iconCssClass: 'icon-clock',
      clickHandler,
    });
  }
  const details = registry.getEntity('User')?.details;
  if (details && user?.userId) {
    const { type, settings } = details({ selectedIds: [user.userId], selectMode: 'View' });
    const clickHandler = () => void layout.openApp('Center', 'my.user', type, settings);
    entries.push({ id: 'my.user', translationKey: 'my.user', iconCssClass: 'icon-person', clickHandler });
  }
  return entries;
}
