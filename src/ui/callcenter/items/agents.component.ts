import { Component, computed, inject, input } from '@angular/core';
import { EntityDisplayComponent } from '../../forms/shared/entity-display.component';
import { TranslatePipe } from '../../widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcAgentsConfigItem } from '../model/items';
import { type AgentStats, byName, mergeStats, statusOnRoute } from '../statistics/agent-stats';
import { CcAgentComponent } from './agent.component';
import { CcAgentStatusFilterComponent } from './agent-states.component';

/** The people of the dashboard's lines, all together or line by line. */
@Component({
  selector: 'cc-agents',
  imports: [CcAgentComponent, CcAgentStatusFilterComponent, EntityDisplayComponent, TranslatePipe],
  host: { class: 'card', style: '--span: 8' },
  template: `
    <div class="card-head">
      <h3 class="title">{{ 'app.callcenter.agent.details.headline' | translate }}</h3>
      <span class="muted num">{{ people().length }}</span>
      <span class="line push">
        <label class="choice">
          <input type="checkbox" class="check" [checked]="view().filterByActivity"
            (change)="state.saveView(item(), { filterByActivity: !view().filterByActivity })" />
          {{ 'app.callcenter.agent.details.filter' | translate }}
        </label>
        @if (routeIds().length > 1) {
          <label class="choice">
            <input type="checkbox" class="check" [checked]="view().groupAgentsByRoute"
              (change)="state.saveView(item(), { groupAgentsByRoute: !view().groupAgentsByRoute })" />
            {{ 'app.callcenter.agents.group.description' | translate }}
          </label>
        }
      </span>
    </div>
    <cc-agent-status
      [statuses]="statuses()"
      [filteredStatus]="view().agentStatus"
      (filteredStatusChange)="state.saveView(item(), { agentStatus: $event })"
    />
    @for (group of groups(); track group.routeId) {
      <h4 class="group-head"><entity-display className="Route" [id]="group.routeId" [disableClick]="true" /></h4>
      <div class="people" role="list">
        @for (agent of group.agents; track agent.agentId) {
          <cc-agent [agentId]="agent.agentId" [state]="agent.state" [calls]="agent.figures" [onRoute]="agent" [columns]="item()" />
        }
      </div>
    } @empty {
      <div class="people" role="list">
        @for (agent of shown(); track agent.agentId) {
          <cc-agent [agentId]="agent.agentId" [state]="agent.state" [calls]="agent.figures" [columns]="item()" />
        } @empty {
          <p class="muted">{{ (people().length ? 'app.callcenter.agents.noneShown' : 'app.callcenter.agents.none') | translate }}</p>
        }
      </div>
    }
  `,
  styleUrl: './people.css',
})
export class CcAgentsComponent {
  readonly item = input.required<CcAgentsConfigItem>();
  readonly stats = input<readonly AgentStats[]>([]);

  protected readonly state = inject(DashboardState);
  protected readonly view = computed(() => this.state.viewOf('Agents', this.item().id));
  protected readonly people = computed(() => mergeStats(this.stats()));
  protected readonly statuses = computed(() => this.people().map(({ state }) => state.status));
  protected readonly routeIds = computed(() => [...new Set(this.stats().map(({ routeId }) => routeId))]);

  protected readonly shown = computed(() => {
    const { agentStatus, filterByActivity } = this.view();
    return this.people().filter(
      ({ state, figures }) =>
        (!agentStatus.length || agentStatus.includes(state.status)) &&
        (!filterByActivity || figures.avgRingDurationMsForType > 0),
    );
  });
  protected readonly groups = computed(() => {
    const { agentStatus, filterByActivity, groupAgentsByRoute } = this.view();
    if (!groupAgentsByRoute || this.routeIds().length < 2) return [];
    const shown = this.stats().filter(
      (agent) =>
        (!agentStatus.length || agentStatus.includes(statusOnRoute(agent))) &&
        (!filterByActivity || agent.figures.avgRingDurationMsForType > 0),
    );
    return [...Map.groupBy(shown, ({ routeId }) => routeId)].map(([routeId, agents]) => ({
      routeId,
      agents: agents.sort(byName),
    }));
  });
}
