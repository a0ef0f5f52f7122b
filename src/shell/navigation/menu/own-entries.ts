import type { LoggedInUser } from '#api/contract/connection';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { NavigationEntry } from '#ui/frame/contract/navigation';
import type { RightsService } from '#ui/frame/contract/rights';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';

export interface OwnEntriesSurroundings {
  readonly layout: LayoutManager;
  readonly registry: TypeRegistryService;
  readonly links: AppFromUrlOpenerService;
  readonly rights: Pick<RightsService, 'hasRight'>;
}

/** Any of them shows calls that the user has not taken part in. */
const rightsToCalls = ['ReadAllVoipCalls', 'ReadCompanyVoipCalls', 'ReadGroupVoipCalls'] as const;

/** What the menu offers first: the histories and the user's own entry among the users. */
export function ownEntries(
  { layout, registry, links, rights }: OwnEntriesSurroundings,
  user: LoggedInUser | undefined,
): readonly NavigationEntry[] {
  const entries: NavigationEntry[] = [];
  if (registry.getAppType('Timeline')) {
    const open = (url: string) => () => void links.openAppFromUrl(url);
    entries.push({
      id: 'my.timeline',
      translationKey: 'my.timeline',
      iconCssClass: 'icon-clock',
      clickHandler: open('?app=Timeline'),
    });
    if (rightsToCalls.some((right) => rights.hasRight(right))) {
      entries.push({
        id: 'my.calls',
        translationKey: 'timeline.calls',
        iconCssClass: 'icon-phone',
        clickHandler: open('?app=Timeline&call=true'),
      });
    }
  }
  const details = registry.getEntity('User')?.details;
  if (details && user?.userId) {
    const { type, settings } = details({ selectedIds: [user.userId], selectMode: 'View' });
    const clickHandler = () => void layout.openApp('Center', 'my.user', type, settings);
    entries.push({ id: 'my.user', translationKey: 'my.user', iconCssClass: 'icon-person', clickHandler });
  }
  return entries;
}
