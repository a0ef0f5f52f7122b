import { Component, computed, inject, input, signal } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { clockTime } from '#foundation/format/short-duration';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcRoutesConfigItem } from '../model/items';
import { serviceLevelOf, serviceQualityOf } from '../statistics/custom-counts';
import {
  acceptedCalls,
  acceptedCallsRatio,
  missedCalls,
  missedCallsRatio,
  percent,
  percentText,
} from '../statistics/figures';
import { type RouteStats, waitingSince } from '../statistics/route-stats';
import { PeriodComponent } from './period.component';
import { TimeComponent } from './seconds';

/** Many lines under each other, to compare them. */
@Component({
  selector: 'cc-routes',
  imports: [PeriodComponent, TimeComponent, TranslatePipe],
  host: { class: 'card density-compact', style: '--span: 12' },
  templateUrl: './routes.component.html',
  styles: `
    /* Its times change every second, and a change in one cell lays out all of them. */
    :host { content-visibility: auto; contain-intrinsic-size: auto 20rem; }
    .scroll { overflow-x: auto; }
    th:first-child { min-width: 12rem; }
    td { max-width: none; }
    td small { color: var(--text-muted); }
  `,
})
export class CcRoutesComponent {
  readonly configRoutes = input.required<CcRoutesConfigItem>();
  readonly stats = input<readonly RouteStats[]>([]);

  protected readonly state = inject(DashboardState);
  protected readonly timelines = inject(TimelineOpenService);
  protected readonly search = signal('');
  protected readonly first = computed(() => this.stats()[0]?.figures);

  protected readonly rows = computed(() => {
    const term = this.search().trim().toLocaleLowerCase();
    return this.stats()
      .map((route) => ({
        ...route,
        name: route.state.displayName,
        waitingSince: waitingSince(route),
        ...this.textsOf(route),
      }))
      .filter(({ name }) => name.toLocaleLowerCase().includes(term))
      .sort(
        (a, b) => Number(!a.name) - Number(!b.name) || a.name.localeCompare(b.name) || a.routeId - b.routeId,
      );
  });

  private textsOf({ figures, counts }: RouteStats) {
    const whole = this.configRoutes().ringDurationForWholeCall;
    const [avgRing, maxRing] = whole
      ? [figures.avgRingDurationMs, figures.maxRingDurationMs]
      : [figures.avgRingDurationMsForType, figures.maxRingDurationMsForType];
    return {
      accepted: acceptedCalls(figures),
      acceptedRatio: percentText(acceptedCallsRatio(figures)),
      missed: missedCalls(figures),
      missedRatio: percentText(missedCallsRatio(figures)),
      quickly: percentText(percent(counts.ringDurationAcceptedByThreshold ?? 0, figures.count)),
      missedQuickly: percentText(percent(counts.ringDurationMissedByThreshold ?? 0, figures.count)),
      ring: `${clockTime(avgRing)} / ${clockTime(maxRing)}`,
      voice: `${clockTime(figures.avgVoiceDurationMs)} / ${clockTime(figures.maxVoiceDurationMs)}`,
      level: percentText(serviceLevelOf(counts)),
      quality: percentText(serviceQualityOf(counts)),
    };
  }
}
