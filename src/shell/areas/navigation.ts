import { computed, DestroyRef, Injectable, inject, untracked } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { afterStart } from './after-start';

/** Under this name the navigation registers itself; until then nothing in the frame offers it. */
const navigationType = 'NavigationComponent';
const navigationId = 'navigation';

/** Opens and closes the menu, wherever its button stands. */
@Injectable()
export class NavigationOpener {
  private readonly layout = inject(LayoutManager);
  private readonly registry = inject(TypeRegistryService);

  readonly isOpen = computed(() => !!this.layout.getAppRef(navigationId));
  private wasOpen = false;

  constructor() {
    // Any click beside the menu closes it, also one on its button, which must not open it again.
    const remember = () => {
      this.wasOpen = untracked(this.isOpen);
    };
    addEventListener('click', remember, { capture: true });
    inject(DestroyRef).onDestroy(() => removeEventListener('click', remember, { capture: true }));
  }

  get available(): boolean {
    return !!this.registry.getAppType(navigationType);
  }

  async toggle(): Promise<void> {
    if (this.wasOpen) {
      this.layout.remove(navigationId);
      return;
    }
    await afterStart(this.layout);
    const type = this.registry.getAppType(navigationType);
    if (type) await this.layout.openApp('Navigation', navigationId, type);
  }
}
