import { DestroyRef, Directive, ElementRef, inject, untracked } from '@angular/core';
import { AppRef } from '../contract/layout';

/** Around all that an app shows in a side bar: what it does not need, the apps above and below it get. */
@Directive({
  selector: '[side-bar-content]',
  host: { style: 'display: flow-root; padding: 0 var(--space-2) var(--space-2)' },
})
export class SideBarContentDirective {
  constructor() {
    const app = inject(AppRef);
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const resized = new ResizeObserver(() => {
      const { offsetHeight } = nativeElement;
      // Nothing has a height while it is hidden.
      if (!offsetHeight) return;
      app.setLayoutingPreferences({ ...untracked(app.layoutingPreferences), maxHeight: offsetHeight });
    });
    resized.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }
}
