import { Component, computed, inject, input, signal } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TranslateService } from '#foundation/contract/texts';
import { fold, searchable } from '#foundation/search';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcRoutesConfigItem } from '../model/items';
import { serviceLevelOf, serviceQualityOf } from '../statistics/custom-counts';
import { acceptedCalls, durationText, missedCalls, percent, percentText } from '../statistics/figures';
import { type RouteStats, waitingSince } from '../statistics/route-stats';
import { type Bar, BarsComponent } from './bars.component';
import { PeriodComponent } from './period.component';
import { TimeComponent } from './seconds';

/** Many lines under each other, to compare them. */
@Component({
  selector: 'cc-routes',
  imports: [BarsComponent, PeriodComponent, TimeComponent, TranslatePipe],
  host: { class: 'card density-compact', style: '--span: 12' },
  templateUrl: './routes.component.html',
  styles: `
    /* Its times change every second, and a change in one cell lays out all of them. */
    :host { content-visibility: auto; contain-intrinsic-size: auto 20rem; }
    .scroll { overflow-x: auto; }
    th:first-child { min-width: 8rem; }
    td { max-width: none; padding-block: var(--space-2); }
    /* In a narrow window, their labels are cut, and not the last column. */
    cc-bars { contain: inline-size; }
  `,
})
export class CcRoutesComponent {
  readonly configRoutes = input.required<CcRoutesConfigItem>();
  readonly stats = input<readonly RouteStats[]>([]);

  protected readonly state = inject(DashboardState);
  protected readonly timelines = inject(TimelineOpenService);
  private readonly texts = inject(TranslateService);
  protected readonly search = signal('');
  protected readonly first = computed(() => this.stats()[0]?.figures);

  protected readonly rows = computed(() => {
    const term = fold(this.search().trim());
    return this.stats()
      .map((route) => ({
        ...route,
        name: route.state.displayName,
        waitingSince: waitingSince(route),
        agents: this.agentsOf(route),
        calls: this.callsOf(route),
        durations: this.durationsOf(route),
        level: percentText(serviceLevelOf(route.counts)),
        quality: percentText(serviceQualityOf(route.counts)),
      }))
      .filter(({ name }) => searchable(name).includes(term))
      .sort(
        (a, b) => Number(!a.name) - Number(!b.name) || a.name.localeCompare(b.name) || a.routeId - b.routeId,
      );
  });

  /** The same in all rows, or nobody could compare them. */
  protected readonly scale = computed(() => {
    const largest = (column: 'agents' | 'calls' | 'durations') =>
      Math.max(0, ...this.rows().flatMap((row) => row[column].map(({ value }) => value)));
    return { agents: largest('agents'), calls: largest('calls'), durations: largest('durations') };
  });

  private agentsOf({ state: { agents } }: RouteStats): readonly Bar[] {
    if (!agents) return [];
    const { available, active, reworking, dnd } = agents;
    return [
      this.bar('route-agents.available.label', available, '--presence-online'),
      this.bar('routes.busy', active + reworking, '--presence-away'),
      this.bar('route-agents.dnd.label', dnd, '--presence-dnd'),
    ];
  }

  private callsOf({ figures, counts }: RouteStats): readonly Bar[] {
    if (!figures) return [];
    const { ringDurationThresholdAccepted, ringDurationThresholdMissed } = this.configRoutes();
    const bar = (key: string, calls: number, colour: string, seconds?: number) => ({
      ...this.bar(key, calls, colour, seconds),
      text: calls ? `${calls} · ${percentText(percent(calls, figures.count))}` : '0',
    });
    const quick = (calls: number | undefined, msecs: number, colour: string) =>
      msecs > 0 ? [bar('routes.quickly', calls ?? 0, colour, msecs / 1000)] : [];
    const [green, red] = ['--data-accepted', '--data-cancelled'];
    return [
      bar('callAcceptance.accepted', acceptedCalls(figures), green),
      ...quick(counts.ringDurationAcceptedByThreshold, ringDurationThresholdAccepted, green),
      bar('callAcceptance.missed', missedCalls(figures), red),
      ...quick(counts.ringDurationMissedByThreshold, ringDurationThresholdMissed, red),
    ];
  }

  private durationsOf({ figures }: RouteStats): readonly Bar[] {
    if (!figures) return [];
    const [avgRing, maxRing] = this.configRoutes().ringDurationForWholeCall
      ? [figures.avgRingDurationMs, figures.maxRingDurationMs]
      : [figures.avgRingDurationMsForType, figures.maxRingDurationMsForType];
    const bar = (key: string, msecs: number, calls: number) => ({
      ...this.bar(`summary.${key}`, msecs, '--presence-away'),
      text: durationText(msecs, calls),
    });
    const accepted = acceptedCalls(figures);
    return [
      bar('ringDuration', avgRing, figures.count),
      bar('top.max.ring', maxRing, figures.count),
      bar('voiceDuration', figures.avgVoiceDurationMs, accepted),
      bar('top.max.voice', figures.maxVoiceDurationMs, accepted),
    ];
  }

  private bar(key: string, value: number, colour: string, ...args: readonly unknown[]): Bar {
    return {
      label: this.texts.getTranslation(`app.callcenter.${key}`, args),
      value,
      text: String(value),
      colour,
    };
  }
}
