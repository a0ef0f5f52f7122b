import { Component, computed, inject, inputBinding, signal } from '@angular/core';
import { AppRef } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { TranslatePipe } from '../../widgets/translate';
import { callCenterConfigurationApp } from '../contract/apps';
import { CcActiveCallsComponent } from '../items/active-calls.component';
import { CcAgentsComponent } from '../items/agents.component';
import { CcAlarmComponent } from '../items/alarm.component';
import { CcHistoryComponent } from '../items/history.component';
import { CcRouteComponent } from '../items/route.component';
import { CcRoutesComponent } from '../items/routes.component';
import { CcSummaryComponent } from '../items/summary.component';
import { zoomFor } from './auto-zoom';
import { CcDashboardBarComponent, type DashboardDisplay } from './dashboard-bar.component';
import { DashboardState } from './dashboard-state';

/** A call center at a glance: the boxes of one dashboard. */
@Component({
  selector: 'cc-dashboard',
  imports: [
    CcActiveCallsComponent,
    CcAgentsComponent,
    CcAlarmComponent,
    CcHistoryComponent,
    CcRouteComponent,
    CcRoutesComponent,
    CcSummaryComponent,
    TranslatePipe,
  ],
  providers: [DashboardState],
  templateUrl: './dashboard.component.html',
  styleUrl: './dashboard.component.css',
})
export class CallCenterDashboardComponent {
  protected readonly state = inject(DashboardState);
  private readonly app = inject(AppRef);

  private readonly chosenZoom = signal(100);
  private readonly autoZoom = signal(false);
  protected readonly zoom = computed(() =>
    this.autoZoom() ? zoomFor(this.app.visibleSize().width) : this.chosenZoom(),
  );

  constructor() {
    this.app.setTitle('app.callCenterDashboard', undefined, 'icon-gauge');
    const mayEdit = inject(RightsService).hasRight('AdminOwnCallCenterConfig');
    const display: DashboardDisplay = {
      state: this.state,
      zoom: this.zoom,
      autoZoom: this.autoZoom,
      setZoom: (percent) => this.chosenZoom.set(percent),
      edit: mayEdit ? (create) => void this.edit(create) : undefined,
    };
    this.app.setStickyTop({
      stickyType: CcDashboardBarComponent,
      stickyHeightByLayoutType: signal({ Small: 60, Medium: 60, Large: 60 }),
      bindings: [inputBinding('display', () => display)],
    });
  }

  private async edit(create: boolean): Promise<void> {
    const configId = create ? undefined : this.state.config()?.id;
    const editor = await this.app.openAssociatePopup(undefined, 'configuration', callCenterConfigurationApp, {
      configId,
    });
    editor?.instance.saved.on((id) => this.state.select({ id }));
  }
}
