import { computed, DestroyRef, Injectable, inject, untracked } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { navigationApp } from '../navigation/apps';
import { afterStart } from './after-start';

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

  /** Not every window has a menu. */
  get available(): boolean {
    return !!this.registry.getAppType(navigationApp.name);
  }

  async toggle(): Promise<void> {
    if (this.wasOpen) this.close();
    else await this.open();
  }

  async open(): Promise<void> {
    await afterStart(this.layout);
    if (this.available) await this.layout.openApp('Navigation', navigationId, navigationApp);
  }

  close(): void {
    this.layout.remove(navigationId);
  }
}
