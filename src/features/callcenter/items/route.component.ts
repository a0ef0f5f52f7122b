import { Component, computed, inject, input } from '@angular/core';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { calcDataLabels } from '../charts/points';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcRouteConfigItem } from '../model/items';
import type { AgentStats } from '../statistics/agent-stats';
import { serviceLevelOf, serviceQualityOf } from '../statistics/custom-counts';
import { acceptedCalls, acceptedSlices, noFigures, percent, percentText } from '../statistics/figures';
import { type RouteStats, waitingSince } from '../statistics/route-stats';
import { statusColours, statusSigns } from './agent-status-filter.component';
import { type Bar, BarsComponent } from './bars.component';
import { PeriodComponent } from './period.component';
import { CcRouteBoxComponent } from './route-box.component';
import { ServerSeconds, TimeComponent } from './seconds';

/** More than that is too many. */
const mostMissedPercent = 10;

const signs = { Offline: 'offline', Online: 'online', Busy: 'phone', Ringing: 'ringing' } as const;

/** One line: what happens there now, and how its calls went over the day. */
@Component({
  selector: 'cc-route',
  imports: [
    BarsComponent,
    CcRouteBoxComponent,
    PeriodComponent,
    PhoneNumberDisplayComponent,
    PopupAnchorDirective,
    TimeComponent,
    TranslatePipe,
  ],
  host: { style: 'display: contents' },
  templateUrl: './route.component.html',
  styles: `
    .card-head { margin: 0; flex-wrap: wrap; --gap: var(--space-3); }
    .now { display: flex; flex-wrap: wrap; gap: var(--space-1) var(--space-5); margin-top: var(--space-3); }
    .now > div { display: flex; align-items: baseline; gap: var(--space-2); }
    .now dt { order: 1; }
    .now dd { font-weight: var(--weight-strong); }
    .halves { display: flex; flex-wrap: wrap; gap: var(--space-3) var(--space-5); margin-top: var(--space-3); }
    .halves > * { flex: 1 1 16rem; min-width: 0; }
    .legend { margin-top: var(--space-2); }
    .presence { position: static; flex: none; }
    .later { min-height: 20rem; }
  `,
})
export class CcRouteComponent {
  readonly configRoute = input.required<CcRouteConfigItem>();
  readonly stats = input.required<RouteStats>();
  readonly agentStats = input<readonly AgentStats[]>([]);

  private readonly state = inject(DashboardState);
  protected readonly timelines = inject(TimelineOpenService);
  protected readonly card = popupForDialCard(() => ({ routeId: this.stats().routeId }));
  private readonly texts = inject(TranslateService);
  protected readonly waitingSince = computed(() => waitingSince(this.stats()));
  protected readonly sign = computed(() => signs[this.stats().state.status]);
  protected readonly figures = computed(() => this.stats().figures ?? noFigures);
  protected readonly ratios = computed(() => {
    const { counts } = this.stats();
    const { serviceLevel, serviceQuality } = this.state.selectedConfig() ?? {};
    return [
      { name: 'service-level', share: serviceLevelOf(counts), rule: serviceLevel },
      { name: 'service-quality', share: serviceQualityOf(counts), rule: serviceQuality },
    ].flatMap(({ name, share, rule }) => {
      if (share === undefined) return [];
      const hint =
        rule && this.texts.getTranslation(`app.callcenter.config.${name}.hint`, [rule.ringing.msecs / 1000]);
      return { name, text: percentText(share), hint: hint ?? '' };
    });
  });
  /** Those of the whole time, and how it goes right now, whatever the morning was like. */
  protected readonly acceptance = computed(() => {
    const figures = this.figures();
    if (!figures.count) return [];
    const now = this.server.minuteEnd();
    const slice = calcDataLabels(figures, figures.countSlices ?? [], 'Full', now).find(
      ({ start, end }) => start < now && now <= end,
    );
    const accepted = calcDataLabels(figures, acceptedSlices(figures), 'Full', now).find(
      ({ start }) => start === slice?.start,
    );
    return [
      ...this.barsOf(acceptedCalls(figures), figures.count),
      ...(slice?.value ? this.barsOf(accepted?.value ?? 0, slice.value, slice.start) : []),
    ];
  });
  private readonly server = inject(ServerSeconds).follow();
  protected readonly availability = computed(() => {
    const { agents } = this.stats().state;
    return (['active', 'available', 'reworking', 'dnd'] as const).map((status) => ({
      status,
      count: agents?.[status],
      colour: statusColours[status],
      sign: statusSigns[status],
    }));
  });

  private barsOf(accepted: number, count: number, since?: number): readonly Bar[] {
    const say = (key: string, ...args: readonly unknown[]) =>
      this.texts.getTranslation(`app.callcenter.callAcceptance.${key}`, args);
    const time = since ? ` ${say('since', DateHelper.formatTime(since))}` : '';
    const bar = (key: string, calls: number, colour: string) => {
      const value = percent(calls, count) ?? 0;
      return {
        label: say(key) + time,
        value,
        text: calls ? `${calls} · ${percentText(value)}` : '0',
        colour,
      };
    };
    const missed = bar('missed', count - accepted, '--data-cancelled');
    const warning = missed.value > mostMissedPercent ? say('tooMany', mostMissedPercent) : undefined;
    return [bar('accepted', accepted, '--data-accepted'), { ...missed, warning }];
  }
}
