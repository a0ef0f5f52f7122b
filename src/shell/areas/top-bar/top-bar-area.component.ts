import { Component, effect, inject, signal } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';

/** The ground of the top bar, which also moves the window. Its apps stand in `bar-contents.ts`. */
@Component({
  selector: 'top-bar-area',
  host: { class: 'ink windowDrag', 'tour-step': 'TopBarArea', '[class.is-raised]': 'raised()' },
  template: '',
  styles: `
    :host { transition: box-shadow var(--motion-fast); }
    :host(.is-raised) { box-shadow: 0 1px 6px rgb(6 18 26 / 0.2); }
  `,
})
export class TopBarAreaComponent {
  /** In a small window the app scrolls directly below, without a line between. */
  protected readonly raised = signal(false);

  constructor() {
    const layout = inject(LayoutManager);
    effect((onCleanup) => {
      const app = layout.smallLayout() ? layout.centerAppRef() : undefined;
      const update = () => this.raised.set(!!app && !app.scrolledUp);
      update();
      if (app) onCleanup(app.registerOnScroll(update));
    });
  }
}
