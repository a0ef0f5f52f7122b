import { Component, computed, inject, input } from '@angular/core';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DateHelper } from '#foundation/contract/dates';
import { TranslatePipe } from '#ui/widgets/translate';
import { calcDataLabels } from '../charts/points';
import type { CcRouteConfigItem } from '../model/items';
import type { AgentStats } from '../statistics/agent-stats';
import { serviceLevelOf, serviceQualityOf } from '../statistics/custom-counts';
import {
  acceptedCalls,
  acceptedCallsRatio,
  acceptedSlices,
  missedCalls,
  missedCallsRatio,
} from '../statistics/figures';
import { type RouteStats, waitingSince } from '../statistics/route-stats';
import { statusColours, statusSigns } from './agent-status-filter.component';
import { PeriodComponent } from './period.component';
import { CcRouteBoxComponent } from './route-box.component';
import { ServerSeconds, TimeComponent } from './seconds';

/** More than that is too many. */
const mostMissedPercent = 10;

const signs = { Offline: 'offline', Online: 'online', Busy: 'phone', Ringing: 'ringing' } as const;

/** One line: what happens there now, and how its calls went over the day. */
@Component({
  selector: 'cc-route',
  imports: [CcRouteBoxComponent, PeriodComponent, PhoneNumberDisplayComponent, TimeComponent, TranslatePipe],
  host: { style: 'display: contents' },
  templateUrl: './route.component.html',
  styles: `
    .card-head { margin: 0; flex-wrap: wrap; --gap: var(--space-3); }
    .now { display: flex; flex-wrap: wrap; gap: var(--space-1) var(--space-5); margin-top: var(--space-3); }
    .now > div { display: flex; align-items: baseline; gap: var(--space-2); }
    .now dt { order: 1; }
    .now dd { font-weight: var(--weight-strong); }
    .bad { color: var(--danger); }
    .stacked, .legend { margin-top: var(--space-3); }
    .presence { position: static; flex: none; }
    .later { min-height: 20rem; }
  `,
})
export class CcRouteComponent {
  readonly configRoute = input.required<CcRouteConfigItem>();
  readonly stats = input.required<RouteStats>();
  readonly agentStats = input<readonly AgentStats[]>([]);

  protected readonly timelines = inject(TimelineOpenService);
  protected readonly waitingSince = computed(() => waitingSince(this.stats()));
  protected readonly sign = computed(() => signs[this.stats().state.status]);
  protected readonly ratios = computed(() => {
    const { figures, counts } = this.stats();
    const texts = [
      {
        key: 'app.callcenter.callAcceptance.accepted',
        count: acceptedCalls(figures),
        percent: acceptedCallsRatio(figures),
      },
      {
        key: 'app.callcenter.callAcceptance.missed',
        count: missedCalls(figures),
        percent: missedCallsRatio(figures),
        isBad: (missedCallsRatio(figures) ?? 0) > mostMissedPercent,
      },
      {
        key: 'app.callcenter.service-level',
        hintKey: 'app.callcenter.config.service-level.hint',
        count: undefined,
        percent: serviceLevelOf(counts),
      },
      {
        key: 'app.callcenter.service-quality',
        hintKey: 'app.callcenter.config.service-quality.hint',
        count: undefined,
        percent: serviceQualityOf(counts),
      },
    ];
    return texts.filter(({ count, percent }) => count !== undefined || percent !== undefined);
  });
  private readonly server = inject(ServerSeconds).follow();
  /** How it goes right now, whatever the morning was like. */
  protected readonly latest = computed(() => {
    const { figures } = this.stats();
    const now = this.server.minuteEnd();
    const slice = calcDataLabels(figures, figures.countSlices ?? [], 'Full', now).find(
      ({ start, end }) => start < now && now <= end,
    );
    if (!slice?.value) return undefined;
    const accepted =
      calcDataLabels(figures, acceptedSlices(figures), 'Full', now).find(({ start }) => start === slice.start)
        ?.value ?? 0;
    return { since: DateHelper.formatTime(slice.start), accepted, count: slice.value };
  });
  protected readonly availability = computed(() => {
    const { state } = this.stats();
    const counts = {
      active: state.activeAgentCount,
      available: state.availableAgentCount,
      reworking: state.reworkingAgentCount,
      dnd: state.dndAgentCount,
    };
    return (['active', 'available', 'reworking', 'dnd'] as const).map((status) => ({
      status,
      count: counts[status],
      colour: statusColours[status],
      sign: statusSigns[status],
    }));
  });
}
