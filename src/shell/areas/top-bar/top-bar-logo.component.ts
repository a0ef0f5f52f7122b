import { Component, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { LogoComponent } from '#ui/widgets/logo';
import { aboutApp } from '../apps';
import { WindowButtonsComponent } from '../window-buttons';

/** The end of the top bar: the edition's sign, and the window's buttons where they are ours. */
@Component({
  selector: 'top-bar-logo',
  imports: [PopupAnchorDirective, LogoComponent, WindowButtonsComponent],
  host: { class: 'line ink' },
  template: `
    @if (!app.viewPortInfo().small) {
      <button class="btn btn-quiet" type="button" [clickPopup]="about"><logo /></button>
    }
    <window-buttons />
  `,
  styles: ':host { justify-content: flex-end; padding-inline: var(--space-3); }',
})
export class TopBarLogoComponent {
  protected readonly app = inject(AppRef);
  protected readonly about = { info: () => ({ type: aboutApp, subId: 'about', standalone: true }) };

  constructor() {
    const { showMinMaxButtons } = WindowHelper;
    this.app.setLayoutingPreferences({
      sizes: [
        { width: showMinMaxButtons ? 264 : 168, on: ['Large', 'Medium'] },
        { width: 120, on: ['Small'] },
      ],
      layoutOn: showMinMaxButtons ? undefined : ['Large', 'Medium'],
    });
  }
}
