import { Component, computed, inject, input } from '@angular/core';
import { injectNamesById, type Reference } from '#features/calls/shared/names-by-id';
import { RightsService } from '#ui/frame/contract/rights';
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
      @if (namesOf(limit.type, limit.ids); as names) {
        <p class="caption muted">{{ limit.key | translate }}: {{ names }}</p>
      }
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
              <cc-agent-details [agentId]="agent.agentId" [onRoute]="agent" [call]="agent.call" [calls]="agent.figures" [columns]="config()" [teams]="namesOf('Team', teamIdsOf(agent))" />
            } @placeholder { <div class="row"></div> }
          </li>
        }
      </ul>
    } @empty {
      <ul class="people">
        @for (agent of shown(); track agent.agentId) {
          <li>
            @defer (on viewport({ scrollMargin: '50%' })) {
              <cc-agent-details [agentId]="agent.agentId" [onRoute]="agent.onRoute" [call]="agent.call" [calls]="agent.figures" [columns]="config()" [teams]="namesOf('Team', teamIdsOf(agent))" />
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
  protected readonly limits = computed(
    () =>
      [
        { key: 'app.callcenter.config.field.superiorIds', type: 'Contact', ids: this.config().superiorIds },
        { key: 'app.callcenter.config.field.groupIds', type: 'Group', ids: this.config().groupIds },
      ] as const,
  );
  private readonly meant = computed(() =>
    this.agentStats().filter(({ state }) => isMeant(state, this.config())),
  );
  protected readonly people = computed(() => mergeStats(this.meant()));
  protected readonly counted = computed(() => this.meant().map(({ figures }) => figures));
  protected readonly routeIds = computed(() => [...new Set(this.meant().map(({ routeId }) => routeId))]);
  private readonly isGrouped = computed(
    () => this.configUserAgents().groupAgentsByRoute && this.routeIds().length > 1,
  );
  /** Line by line, somebody can be free here and switched off there. */
  protected readonly statuses = computed(() =>
    this.people().flatMap(({ routes, onRoute }) => [
      ...new Set((this.isGrouped() ? routes : [onRoute]).map(statusOnRoute)),
    ]),
  );

  protected readonly shown = computed(() =>
    this.people().filter((agent) => this.isActive(agent) && this.isWanted(agent.onRoute)),
  );
  protected readonly groups = computed(() => {
    if (!this.isGrouped()) return [];
    const shown = this.meant().filter((agent) => this.isActive(agent) && this.isWanted(agent));
    return [...Map.groupBy(shown, ({ routeId }) => routeId)].map(([routeId, agents]) => ({
      routeId,
      agents: agents.sort(byName),
    }));
  });

  private readonly showsTeams = inject(RightsService).hasRight('ReadOwnTeams');
  private readonly nameOf = injectNamesById(() => [
    ...this.limits().flatMap(({ type, ids }) => ids.map((id) => ({ type, id }))),
    ...this.people().flatMap((agent) => this.teamIdsOf(agent).map((id) => ({ type: 'Team' as const, id }))),
  ]);

  protected namesOf(type: Reference['type'], ids: readonly number[]): string {
    const names = ids.map((id) => this.nameOf({ type, id }));
    return names.filter(Boolean).join(', ');
  }

  protected teamIdsOf({ state }: Pick<AgentStats, 'state'>): readonly number[] {
    return this.showsTeams && this.config().showTeams ? state.bookInTeamIds : [];
  }

  private isWanted(agent: AgentStats): boolean {
    const { agentStatus } = this.configUserAgents();
    return !agentStatus.length || agentStatus.includes(statusOnRoute(agent));
  }

  /** Their phones have rung in the considered time, if that matters. */
  private isActive({ figures }: Pick<AgentStats, 'figures'>): boolean {
    return !this.configUserAgents().filterByActivity || figures.avgRingDurationMsForType > 0;
  }
}
