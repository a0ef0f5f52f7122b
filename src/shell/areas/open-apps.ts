import type { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';

export interface OpenApp {
  readonly app: AppRef;
  /** How many of the listed apps it was opened through. */
  readonly level: number;
}

const wideAreas: readonly AreaType[] = ['Center'];
/** A small window has no side bars, so their apps take turns in the center. */
const smallAreas: readonly AreaType[] = ['Center', 'LeftBar', 'RightBar'];

/** The apps between which people choose, each followed by those that were opened through it. */
export function listOpenApps(layout: LayoutManager): readonly OpenApp[] {
  const { layoutType, small } = layout.viewPortInfo();
  const areas = small ? smallAreas : wideAreas;
  const all = layout.getAllAppRefs();
  const isListed = (app: AppRef) =>
    areas.includes(app.createdInArea) && (app.layoutingPreferences().layoutOn?.includes(layoutType) ?? true);

  const withAssociates = (app: AppRef, level: number): OpenApp[] => {
    const listed = isListed(app);
    const associates = all.filter(({ associateOf }) => associateOf === app.appId);
    return [
      ...(listed ? [{ app, level }] : []),
      ...associates.flatMap((associate) => withAssociates(associate, level + (listed ? 1 : 0))),
    ];
  };
  return all.filter(({ associateOf }) => associateOf === undefined).flatMap((app) => withAssociates(app, 0));
}

/** In a list of open apps; a key that is held down must not close one after the other. */
export function isCloseKey(event: KeyboardEvent): boolean {
  if (!['delete', 'x'].includes(event.key.toLowerCase()) || event.ctrlKey || event.metaKey) return false;
  event.preventDefault();
  return !event.repeat;
}

export function closeByMiddleClick({ button }: MouseEvent, app: AppRef): void {
  if (button === 1) app.closeByUser();
}
