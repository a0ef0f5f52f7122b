import { Component, computed, inject, inputBinding, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { StillMissingComponent } from '#ui/frame/shared/still-missing.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { callCenterConfigurationApp } from '../contract/apps';
import { zoomFor } from './auto-zoom';
import { CcDashboardBarComponent, type DashboardDisplay } from './dashboard-bar.component';
import { DashboardState } from './dashboard-state';
import { barVisible } from './essentials';
import { CcItemComponent } from './item.component';

const size: StoredSettingInfo<{ readonly percent: number; readonly auto: boolean }> = {
  key: 'app.callcenter.size',
  storeLocation: 'Local',
  defaultValue: { percent: 100, auto: false },
};

/** A call center at a glance: the boxes of one dashboard. */
@Component({
  selector: 'cc-dashboard',
  imports: [CcItemComponent, StillMissingComponent, TranslatePipe],
  providers: [DashboardState],
  templateUrl: './dashboard.component.html',
  styleUrl: './dashboard.component.css',
})
export class CallCenterDashboardComponent {
  protected readonly state = inject(DashboardState);
  private readonly app = inject(AppRef);

  private readonly size = dataEventToSignal(injectSetting(size));
  protected readonly zoom = computed(() =>
    this.size().auto ? zoomFor(this.app.visibleSize().width) : this.size().percent,
  );

  constructor() {
    this.app.setTitle('app.callCenterDashboard', undefined, 'icon-gauge');
    const mayEdit = inject(RightsService).hasRight('AdminOwnCallCenterConfig');
    const display: DashboardDisplay = {
      state: this.state,
      zoom: this.zoom,
      autoZoom: () => this.size().auto,
      updateAutoZoom: (auto) => this.size.update((before) => ({ ...before, auto })),
      updateZoom: (percent) => this.size.update((before) => ({ ...before, percent })),
      edit: mayEdit ? (create) => void this.edit(create) : undefined,
    };
    this.app.setStickyTop({
      stickyType: CcDashboardBarComponent,
      wantsToBeVisible: barVisible(),
      stickyHeightByLayoutType: signal({ Small: 60, Medium: 60, Large: 60 }),
      bindings: [inputBinding('display', () => display)],
    });
  }

  private async edit(create: boolean): Promise<void> {
    const configId = create ? undefined : this.state.selectedConfig()?.id;
    const editor = await this.app.openAssociatePopup(undefined, 'configuration', callCenterConfigurationApp, {
      configId,
    });
    editor?.instance.saved.on((id) => this.state.selectConfig({ id }));
  }
}
