import { Component, computed, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { SideBarSwitches } from '../../navigation/side-bars/side-bar-apps';
import { CustomLayoutService } from '../../navigation/views/custom-layouts';
import { LayoutListComponent } from '../../navigation/views/layout-list.component';

/** What stands beside the center, and the arrangements that the user has kept. */
@Component({
  selector: 'sidebar-app-toggles',
  imports: [LayoutListComponent, TranslatePipe],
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
    @for (app of apps(); track app.appId) {
      <label class="menu-item">
        <i [class]="'icon ' + app.iconCssClass" aria-hidden="true"></i>
        {{ app.label | translate }}
        <input
          class="switch end"
          type="checkbox"
          role="switch"
          [checked]="app.isOpen()"
          [disabled]="mustStay(app.appId)"
          (change)="app.click()"
        />
      </label>
    }
    @if (keepsLayouts) {
      <layout-list />
    }
  `,
  styleUrl: './bar-popup.css',
})
export class SidebarAppTogglesComponent {
  private readonly popup = inject(AppRef);
  protected readonly center = this.popup.layoutManager.centerAppRef;
  /** The pages for developers store nothing. */
  protected readonly keepsLayouts = !!inject(CustomLayoutService, { optional: true });
  private readonly ownApps = inject(SideBarSwitches).switches;
  protected readonly apps = computed(() => [
    ...this.ownApps(),
    ...this.popup.layoutManager.getAssociateSwitches(),
  ]);

  constructor() {
    this.popup.setLayoutingPreferences({
      sizes: [{ width: 325 }],
      preferPopupPlacement: ['BottomRightAligned'],
    });
  }

  protected mustStay(appId: string): boolean {
    return !!this.popup.layoutManager.getAppRef(appId)?.holdsInput();
  }
}
