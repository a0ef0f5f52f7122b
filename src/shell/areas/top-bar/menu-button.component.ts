import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { NavigationOpener } from '../navigation';

/** Small windows have the menu in their bottom bar. */
@Component({
  selector: 'menu-button',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line ink' },
  template: `
    @if (navigation.available) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'app.navigation' | translate"
        [attr.aria-expanded]="navigation.isOpen()"
        (click)="navigation.toggle()"
      >
        <i class="icon icon-menu" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: '.btn { margin-inline: var(--space-3); }',
})
export class MenuButtonComponent {
  protected readonly navigation = inject(NavigationOpener);

  constructor() {
    inject(AppRef).setLayoutingPreferences({
      sizes: [{ width: this.navigation.available ? 56 : 0 }],
      layoutOn: ['Large', 'Medium'],
    });
  }
}
