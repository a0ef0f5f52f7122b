import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '../../../widgets/translate';
import { AppRef } from '../../contract/layout';

/** Which bars and apps stand beside the center. */
@Component({
  selector: 'side-bars',
  imports: [TranslatePipe],
  host: { role: 'dialog', 'aria-labelledby': 'side-bars-title' },
  template: `
    <h2 class="title" id="side-bars-title">{{ 'app.layout.sidebars' | translate }}</h2>
    @if (center(); as app) {
      <label class="menu-item">
        {{ 'app.layout.showSidebars' | translate }}
        <input
          class="switch end"
          type="checkbox"
          role="switch"
          [checked]="!app.hideSidebars()"
          (change)="app.hideSidebars.set(!app.hideSidebars())"
        />
      </label>
    }
    @for (associate of associates(); track associate.appId) {
      <label class="menu-item">
        <i [class]="'icon ' + associate.iconCssClass" aria-hidden="true"></i>
        {{ associate.label | translate }}
        <input class="switch end" type="checkbox" role="switch" [checked]="associate.isOpen()" (change)="associate.click()" />
      </label>
    }
  `,
  styleUrl: './bar-popup.css',
})
export class SideBarsComponent {
  private readonly popup = inject(AppRef);
  protected readonly center = this.popup.layoutManager.centerAppRef;
  protected readonly associates = computed(() => this.popup.layoutManager.getAssociateSwitches());

  constructor() {
    this.popup.setLayoutingPreferences({
      sizes: [{ width: 325 }],
      preferPopupPlacement: ['BottomRightAligned'],
    });
  }
}
