import { Component, DestroyRef, ElementRef, inject, input } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';

/** Says that the connection has just dropped, without covering anything or keeping anybody from working. */
@Component({
  selector: 'connection-lost-sign',
  imports: [TranslatePipe],
  host: {
    class: 'banner tone-warning no-print',
    role: 'status',
    '[class.over]': 'layout.viewPortInfo().small',
  },
  template: `
    <i class="icon icon-offline" aria-hidden="true"></i>
    <span>{{ (isGuest() ? 'guest.noConnection' : 'people.reach.NoConnection') | translate }}</span>
  `,
  styles: `
    :host {
      position: fixed;
      /* Nothing is above a talk that fills the screen. */
      inset-block-start: max(var(--center-top), 2.25rem);
      inset-inline: var(--center-left) var(--center-right);
      z-index: 15; /* below menus and popups */
      translate: 0 -100%;
      padding-inline: var(--space-5);
      border-radius: 0;
    }
    /* In a small window, these take all of it, and leave the same room. */
    :host(.over) { z-index: 9000; padding-inline: var(--space-4); }
  `,
})
export class ConnectionLostSignComponent {
  protected readonly layout = inject(LayoutManager);
  /** Whom nobody calls. */
  readonly isGuest = input.required<boolean>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const sizes = new ResizeObserver(() => this.layout.keepFreeAtTop(this, element.offsetHeight));
    sizes.observe(element);
    inject(DestroyRef).onDestroy(() => {
      sizes.disconnect();
      this.layout.keepFreeAtTop(this, 0);
    });
  }
}
