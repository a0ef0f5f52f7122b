import { computed, type Signal, signal, type WritableSignal } from '@angular/core';
import type { AppType, GivenSettings, MenuInfo, MenuOptions } from '#ui/frame/contract/layout';
import type { AppRefImpl } from './app-ref';
import { settingsSignal } from './settings';

/** A `MenuInfo` as the layout sees it, which tells it when the menu comes and goes. */
export interface OwnMenuInfo<Settings> extends MenuInfo<Settings> {
  readonly menuActive: WritableSignal<boolean>;
  readonly options: MenuOptions<Settings>;
}

export function createMenuInfo<S>(
  owner: AppRefImpl,
  menuType: AppType<S>,
  settings: GivenSettings<S> | undefined,
  options: MenuOptions<S> = {},
): OwnMenuInfo<S> {
  const menuActive = signal(false);
  const menuSettings = settingsSignal(menuType, settings);
  const marks = menuSettings as Signal<{ filtered?: boolean; filterCount?: number } | undefined>;
  const manager = owner.layoutManager;
  return {
    menuType,
    menuSettings,
    menuActive,
    options,
    menuIcon: options.icon ?? 'Menu',
    menuFilterActive: computed(() => !!marks()?.filtered),
    menuFilterCount: computed(() => marks()?.filterCount ?? 0),
    toggle(anchor) {
      if (menuActive()) manager.closeMenu(owner.appId);
      else void manager.openMenu(owner.appId, anchor);
    },
  };
}
