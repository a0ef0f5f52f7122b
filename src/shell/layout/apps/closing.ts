import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { PopupTracking } from '../popups/tracking';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';
import type { AppRefImpl } from './app-ref';

const log = getLogger('LayoutManager');

export const menuSuffix = '-menu';

export class Closing {
  /** Nothing that was there before can take the keyboard of an app that has closed. */
  onFocusLost: (() => void) | undefined;
  /** Popups that only their owner may take away, as long as the answer is true. */
  readonly prohibitions = new Map<string, () => boolean>();

  constructor(
    private readonly state: LayoutState,
    private readonly popups: PopupTracking,
  ) {}

  /** Closes the app and all that was opened on its behalf. */
  remove(appId: string): boolean {
    return untracked(() => {
      const underway = this.state.underway.get(appId);
      if (underway) underway.wanted = false;
      if (this.isProhibited(appId)) {
        log.d(`Remove of app with appId '${appId}' triggered, but not executed, as it was prohibited.`)();
        return false;
      }
      const entries = this.state.store.getAppWithAssociates(appId);
      const refs = entries.length ? this.state.refsOf(entries) : [this.state.getAppRef(appId)];
      const ids = refs.flatMap((ref) => ref?.appId ?? []);
      this.state.store.removeApps(ids);
      this.state.removeAppRefs(ids);
      for (const ref of refs) if (ref) this.end(ref);
      return entries.length > 0;
    });
  }

  /** Closes the popups or the navigation that a click elsewhere leaves behind. */
  closeOther(kept: AppEntry | undefined, area: AreaType, force = false): boolean {
    const { store } = this.state;
    const family = new Set(kept && store.getAppWithAssociated(kept.id));
    const closable = store
      .getAppsByArea(area)
      .filter(
        (entry) =>
          force ||
          !(
            family.has(entry) ||
            this.isProhibited(entry.id) ||
            this.state.holdsInput(entry.id) ||
            this.isWindowOfItsOwn(entry) ||
            isParentMenu(entry, kept)
          ),
      );
    return closable.map(({ id }) => this.remove(id)).includes(true);
  }

  private isProhibited(appId: string): boolean {
    return !!this.prohibitions.get(appId)?.();
  }

  /** A popup with a title bar stays until somebody closes it there, unless it covers a small window. */
  private isWindowOfItsOwn({ id }: AppEntry): boolean {
    if (id.endsWith(menuSuffix) || !this.state.getAppRef(id)?.titleInfo()) return false;
    const { output, viewPortInfo } = this.state.results;
    return !(viewPortInfo().small && output.getAppResult(id)?.fullScreenPopup);
  }

  private end(ref: AppRefImpl): void {
    this.prohibitions.delete(ref.appId);
    this.popups.forget(ref.appId, ref.element);
    const hadFocus = ref.elements().some((element) => element.contains(document.activeElement));
    ref.destroy();
    if (!hadFocus) return;
    if (ref.focusedBefore?.checkVisibility()) ref.focusedBefore.focus({ preventScroll: true });
    else this.onFocusLost?.();
  }
}

/** A submenu keeps the menus open through which it was reached. */
function isParentMenu(entry: AppEntry, kept: AppEntry | undefined): boolean {
  return (
    !!kept?.id.includes(menuSuffix) &&
    entry.id.includes(menuSuffix) &&
    !!kept.associateOf?.includes(entry.associateOf ?? '')
  );
}
