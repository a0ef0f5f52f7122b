import { Component, computed, inject, input } from '@angular/core';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcAgentsConfigItem } from '../model/items';
import { type AgentStats, byName, isMeant, mergeStats, statusOnRoute } from '../statistics/agent-stats';
import { CcAgentDetailsComponent } from './agent.component';
import { CcAgentStatusFilterComponent } from './agent-status-filter.component';
import { PeriodComponent } from './period.component';
import { RouteNameComponent } from './route-name.component';

/** The people of the dashboard's lines, all together or line by line. */
@Component({
  selector: 'cc-agents',
  imports: [
    CcAgentDetailsComponent,
    CcAgentStatusFilterComponent,
    EntityDisplayComponent,
    PeriodComponent,
    RouteNameComponent,
    TranslatePipe,
  ],
  host: { class: 'card', style: '--span: 8' },
  template: `
    <div class="card-head">
      <h3 class="title">{{ 'app.callcenter.agent.details.headline' | translate }}</h3>
      <span class="muted num">{{ people().length }}</span>
      @if (!groups().length) { <cc-period [figures]="counted()" /> }
      <span class="line push">
        <label class="choice">
          <input type="checkbox" class="check" [checked]="configUserAgents().filterByActivity"
            (change)="state.updateUserConfig(config(), { filterByActivity: !configUserAgents().filterByActivity })" />
          {{ 'app.callcenter.agent.details.filter' | translate }}
        </label>
        @if (routeIds().length > 1) {
          <label class="choice">
            <input type="checkbox" class="check" [checked]="configUserAgents().groupAgentsByRoute"
              (change)="state.updateUserConfig(config(), { groupAgentsByRoute: !configUserAgents().groupAgentsByRoute })" />
            {{ 'app.callcenter.agents.group.description' | translate }}
          </label>
        }
      </span>
    </div>
    @for (limit of limits(); track limit.key) {
      <p class="caption muted">
        {{ limit.key | translate }}:
        @for (id of limit.ids; track id) {
          {{ $first ? '' : ', ' }}<entity-display [className]="limit.className" [id]="id" [disableClick]="true" />
        }
      </p>
    }
    <cc-agent-status-filter
      [statuses]="statuses()"
      [filteredStatus]="configUserAgents().agentStatus"
      (filteredStatusChange)="state.updateUserConfig(config(), { agentStatus: $event })"
    />
    @for (group of groups(); track group.routeId) {
      <div class="group-head"><cc-route-name [routeId]="group.routeId" /> <cc-period [figures]="[group.agents[0]!.figures]" /></div>
      <ul class="people">
        @for (agent of group.agents; track agent.agentId) {
          <li>
            @defer (on viewport({ scrollMargin: '50%' })) {
              <cc-agent-details [agentId]="agent.agentId" [state]="agent.state" [call]="agent.call" [calls]="agent.figures" [onRoute]="agent" [columns]="config()" />
            } @placeholder { <div class="row"></div> }
          </li>
        }
      </ul>
    } @empty {
      <ul class="people">
        @for (agent of shown(); track agent.agentId) {
          <li>
            @defer (on viewport({ scrollMargin: '50%' })) {
              <cc-agent-details [agentId]="agent.agentId" [state]="agent.state" [call]="agent.call" [calls]="agent.figures" [columns]="config()" />
            } @placeholder { <div class="row"></div> }
          </li>
        } @empty {
          <li class="muted">{{ (people().length ? 'app.callcenter.agents.noneShown' : 'app.callcenter.agents.none') | translate }}</li>
        }
      </ul>
    }
  `,
  styleUrl: './people.css',
})
export class CcAgentsComponent {
  readonly config = input.required<CcAgentsConfigItem>();
  readonly agentStats = input<readonly AgentStats[]>([]);

  protected readonly state = inject(DashboardState);
  protected readonly configUserAgents = computed(() => this.state.viewOf('Agents', this.config().id));
  /** Whom the dashboard leaves out. */
  protected readonly limits = computed(() =>
    [
      { key: 'app.callcenter.config.field.superiorIds', className: 'Person', ids: this.config().superiorIds },
      { key: 'app.callcenter.config.field.groupIds', className: 'Group', ids: this.config().groupIds },
    ].filter(({ ids }) => ids.length),
  );
  private readonly meant = computed(() =>
    this.agentStats().filter(({ state }) => isMeant(state, this.config())),
  );
  protected readonly people = computed(() => mergeStats(this.meant()));
  protected readonly counted = computed(() => this.meant().map(({ figures }) => figures));
  protected readonly statuses = computed(() => this.people().map(({ state }) => state.agentStatus));
  protected readonly routeIds = computed(() => [...new Set(this.meant().map(({ routeId }) => routeId))]);

  protected readonly shown = computed(() =>
    this.people().filter(
      (agent) => this.isActive(agent) && agent.routes.some((onRoute) => this.isWanted(onRoute)),
    ),
  );
  protected readonly groups = computed(() => {
    if (!this.configUserAgents().groupAgentsByRoute || this.routeIds().length < 2) return [];
    const shown = this.meant().filter((agent) => this.isActive(agent) && this.isWanted(agent));
    return [...Map.groupBy(shown, ({ routeId }) => routeId)].map(([routeId, agents]) => ({
      routeId,
      agents: agents.sort(byName),
    }));
  });

  private isWanted(agent: AgentStats): boolean {
    const { agentStatus } = this.configUserAgents();
    return !agentStatus.length || agentStatus.includes(statusOnRoute(agent));
  }

  /** Their phones have rung in the considered time, if that matters. */
  private isActive({ figures }: Pick<AgentStats, 'figures'>): boolean {
    return !this.configUserAgents().filterByActivity || figures.avgRingDurationMsForType > 0;
  }
}
