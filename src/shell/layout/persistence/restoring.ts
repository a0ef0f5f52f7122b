import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AppType } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { bindMenu } from '../apps/associates';
import { menuSuffix } from '../apps/closing';
import type { OwnMenuInfo } from '../apps/menu-info';
import type { Opening } from '../apps/opening';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';
import { isFields, type LayoutWindowState, readWindowState } from './window-state';

const log = getLogger('LayoutManager');

/** Brings back the apps of the last session. */
export class Restoring {
  constructor(
    private readonly state: LayoutState,
    private readonly opening: Opening,
    private readonly registry: TypeRegistryService,
  ) {}

  /** Whatever can't be brought back is left out; true when anything came back. */
  async loadState(stored: unknown): Promise<boolean> {
    const windowState = readWindowState(stored);
    const entries = Object.values(windowState.apps);
    for (const [id, app] of Object.entries(windowState.inlineSettings))
      this.state.restoredInlineApps.set(id, app);
    this.state.restoring.set(true);
    try {
      // All at once, as each may have to come from the server. None waits for those that open behind it.
      void Promise.allSettled(entries.map(({ type }) => this.registry.getAppType(type)?.load()));
      let restored = 0;
      for (const entry of entries) if (await this.restore(entry, windowState)) restored += 1;
      for (const [id, { backTo, hideSidebars }] of Object.entries(windowState.surroundings)) {
        const app = untracked(() => this.state.getAppRef(id));
        app?.hideSidebars.set(hideSidebars);
        const target = untracked(() => this.state.getAppRef(backTo));
        if (target) app?.backToTarget.set(target);
      }
      return restored > 0;
    } finally {
      this.state.restoring.set(false);
    }
  }

  private async restore(entry: AppEntry, { scrollPositions, settings }: LayoutWindowState): Promise<boolean> {
    const { associateOf, id, standaloneAssociate, type: name } = entry;
    const type = this.registry.getAppType(name);
    const ownerGone = associateOf !== undefined && !untracked(() => this.state.getAppRef(associateOf));
    if (!type || ownerGone) {
      log.w(`Failed to recreate ${associateOf ? 'associate' : 'app'} with appId ${id}`)();
      return false;
    }
    // The window itself has opened it meanwhile.
    if (untracked(() => this.state.getAppRef(id))) return true;
    const app = await this.opening.open({
      appId: id,
      type,
      settings: this.settingsOf(entry, type, settings[id]),
      area: entry.area,
      associateOf,
      standalone: standaloneAssociate,
      entry,
    });
    if (!app) return false;
    if (!untracked(() => this.state.getAppRef(id))) {
      log.i(`Associate app with appId ${id} immediately closed.`)();
      return false;
    }
    const menu = this.menuOf(entry);
    if (menu) bindMenu(menu, app);
    const position = scrollPositions[id];
    if (position) app.setScrollPosition(position);
    return true;
  }

  /** A menu shares its settings with its owner. */
  private settingsOf(entry: AppEntry, type: AppType, stored: unknown): unknown {
    const defaults = type.createSettings?.();
    const settings =
      isFields(defaults) && isFields(stored) ? { ...defaults, ...stored } : (stored ?? defaults);
    const menu = this.menuOf(entry);
    menu?.menuSettings.set(settings);
    return menu?.menuSettings ?? settings;
  }

  private menuOf({ associateOf, id }: AppEntry): OwnMenuInfo<unknown> | undefined {
    if (!id.endsWith(menuSuffix)) return undefined;
    return untracked(() => this.state.getAppRef(associateOf)?.menuInfo()) as OwnMenuInfo<unknown> | undefined;
  }
}
