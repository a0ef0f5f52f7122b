import { Component, computed, inject, inputBinding, signal } from '@angular/core';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import { CcActiveCallsComponent } from '../items/active-calls.component';
import { CcAgentsComponent } from '../items/agents.component';
import { CcRoutesComponent } from '../items/routes.component';
import { CcSummaryComponent } from '../items/summary.component';
import { zoomFor } from './auto-zoom';
import { CcDashboardBarComponent, type DashboardDisplay } from './dashboard-bar.component';
import { DashboardState } from './dashboard-state';

/** A call center at a glance: the boxes of one dashboard. */
@Component({
  selector: 'cc-dashboard',
  imports: [CcActiveCallsComponent, CcAgentsComponent, CcRoutesComponent, CcSummaryComponent, TranslatePipe],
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
    const display: DashboardDisplay = {
      state: this.state,
      zoom: this.zoom,
      autoZoom: this.autoZoom,
      setZoom: (percent) => this.chosenZoom.set(percent),
    };
    this.app.setStickyTop({
      stickyType: CcDashboardBarComponent,
      stickyHeightByLayoutType: signal({ Small: 60, Medium: 60, Large: 60 }),
      bindings: [inputBinding('display', () => display)],
    });
  }
}
