import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { CcActiveCallsComponent } from '../items/active-calls.component';
import { CcAgentsComponent } from '../items/agents.component';
import { CcAlarmComponent } from '../items/alarm.component';
import { CcHistoryComponent } from '../items/history.component';
import { CcRouteComponent } from '../items/route.component';
import { CcRoutesComponent } from '../items/routes.component';
import { CcSummaryComponent } from '../items/summary.component';
import type { CcConfigItem } from '../model/items';
import { routesOfItem } from '../model/routes-of';
import { DashboardState } from './dashboard-state';

/** One box of the dashboard, with the figures that it shows. */
@Component({
  selector: 'cc-item',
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
  host: { style: 'display: contents' },
  template: `
    @let box = item();
    @if (hasNoLine()) {
      <section class="card" style="--span: 4">
        <h3 class="title">{{ 'app.callcenter.config.item.' + box.type | translate }}</h3>
        <p class="muted">{{ 'app.callcenter.noLine' | translate }}</p>
      </section>
    } @else { @switch (box.type) {
      @case ('Summary') { <cc-summary [configSummary]="box" [stats]="routes()" /> }
      @case ('Route') {
        @if (routes()[0]; as stats) { <cc-route [configRoute]="box" [stats]="stats" [agentStats]="agents()" /> }
      }
      @case ('Agents') { <cc-agents [config]="box" [agentStats]="agents()" /> }
      @case ('ActiveCalls') { <cc-active-calls [item]="box" /> }
      @case ('History') { <cc-history [item]="box" /> }
      @case ('Alarm') { <cc-alarm [configAlarm]="box" [stats]="routes()" /> }
      @case ('Routes') { <cc-routes [configRoutes]="box" [stats]="routes()" /> }
    } }
  `,
})
export class CcItemComponent {
  readonly item = input.required<CcConfigItem>();

  private readonly state = inject(DashboardState);
  /** Zeros would say that all is well. */
  protected readonly hasNoLine = computed(() => {
    const config = this.state.selectedConfig();
    return !!config && this.item().type !== 'Unknown' && !routesOfItem(this.item(), config).length;
  });
  protected readonly routes = computed(() => this.state.stats()?.routes.get(this.item().id) ?? []);
  protected readonly agents = computed(() => this.state.stats()?.agents.get(this.item().id) ?? []);
}
