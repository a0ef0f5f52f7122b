import { Component, computed, inject, input } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcSummaryConfigItem } from '../model/items';
import type { SummaryItemUserConfig } from '../model/user-config';
import {
  acceptedCalls,
  acceptedCallsRatio,
  durationText,
  missedCalls,
  missedCallsRatio,
  noFigures,
  percentText,
} from '../statistics/figures';
import type { RouteStats } from '../statistics/route-stats';
import { type Measure, summarize, topRoutes } from '../statistics/summary';
import { RouteNameComponent } from './route-name.component';
import { TimeComponent } from './seconds';

const others = { ring: 'voice', voice: 'ring', accepted: 'missed', missed: 'accepted' } as const;

/** The day so far in a few large figures, and which lines stand out. */
@Component({
  selector: 'cc-summary',
  imports: [RouteNameComponent, TimeComponent, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @let sum = summary();
    <div class="figures">
    <section class="card stat" [class.tone-warning]="sum.waiting">
      <h3 class="muted">{{ 'app.callcenter.summary.ringing' | translate }}</h3>
      <p class="display">{{ sum.waiting ?? '–' }}</p>
      <p class="caption muted">
        @if (sum.longestWaitingCallStart; as since) {
          {{ 'app.callcenter.summary.longestWaiting' | translate }} <cc-time [since]="since" />
        } @else if (sum.waiting === 0) { {{ 'app.callcenter.summary.nobodyWaits' | translate }} }
      </p>
    </section>
    @for (tile of tiles(); track tile.key) {
      <section class="card stat" [title]="tile.hint ? ('app.callcenter.config.' + tile.hint | translate: tile.seconds) : ''">
        <h3 class="muted">{{ 'app.callcenter.summary.' + tile.key | translate }}</h3>
        <p class="display">{{ tile.value }}</p>
        @if (sum.figures) {
          <p class="caption muted">{{ 'app.callcenter.summary.' + tile.key + '.detail' | translate: tile.args[0] : tile.args[1] }}</p>
        }
      </section>
    }
    </div>
    @if (stats().length > 1) {
      @for (list of lists(); track list.key) {
        <section class="card" style="--span: 3">
          <div class="card-head">
            <h3 class="title">{{ 'app.callcenter.summary.top.' + list.key | translate }}</h3>
            @if (list.otherKey; as otherKey) {
              <button type="button" class="btn btn-quiet btn-s push" [title]="'app.callcenter.summary.top.' + otherKey | translate"
                (click)="state.updateUserConfig(configSummary(), list.other)">
                {{ 'app.callcenter.summary.switch' | translate }}
              </button>
            }
          </div>
          @for (entry of list.routes; track entry.routeId) {
            <div class="row">
              <b class="num">{{ entry.text }}</b>
              <button type="button" class="row-main" (click)="timelines.openCallsForRouteId(entry.routeId)">
                <cc-route-name [routeId]="entry.routeId" />
              </button>
            </div>
          } @empty { <p class="muted">{{ sum.figures ? ('app.callcenter.summary.noCalls' | translate) : '–' }}</p> }
        </section>
      }
    }
  `,
  styles: `
    /* None is wider than the others, as if it mattered most. */
    .figures { grid-column: 1 / -1; display: grid; grid-template-columns: repeat(auto-fit, minmax(8rem, 1fr)); gap: var(--space-3); }
    .figures > .stat { grid-column: auto; }
    /* The longest word of a headline fits into the narrowest tile. */
    .stat > h3 { font-size: var(--text-body); line-height: var(--line-body); }
    .stat > .caption { white-space: pre-line; }
    .row > b { min-width: 3rem; }
  `,
})
export class CcSummaryComponent {
  readonly configSummary = input.required<CcSummaryConfigItem>();
  readonly stats = input<readonly RouteStats[]>([]);

  protected readonly state = inject(DashboardState);
  protected readonly timelines = inject(TimelineOpenService);
  protected readonly configUserSummary = computed(() =>
    this.state.viewOf('Summary', this.configSummary().id),
  );
  protected readonly summary = computed(() => summarize(this.stats()));

  protected readonly tiles = computed(() => {
    const { figures: known, ...sum } = this.summary();
    const { serviceLevel, serviceQuality } = this.state.selectedConfig() ?? {};
    const figures = known ?? noFigures;
    const ringing = (msecs: number) => durationText(msecs, figures.count);
    const talking = (msecs: number) => durationText(msecs, acceptedCalls(figures));
    const { avgRingDurationMs, maxRingDurationMs, avgVoiceDurationMs, maxVoiceDurationMs } = figures;
    return [
      {
        key: 'accepted-calls',
        value: percentText(acceptedCallsRatio(figures)),
        args: [acceptedCalls(figures), figures.count],
      },
      {
        key: 'missed-calls',
        value: percentText(missedCallsRatio(figures)),
        args: [missedCalls(figures)],
      },
      { key: 'ringDuration', value: ringing(avgRingDurationMs), args: [ringing(maxRingDurationMs)] },
      {
        key: 'voiceDuration',
        value: talking(avgVoiceDurationMs),
        args: [talking(maxVoiceDurationMs), figures.toExternal],
      },
      ...(serviceLevel
        ? [
            {
              key: 'serviceLevel',
              value: percentText(sum.serviceLevel),
              args: [],
              hint: 'service-level.hint',
              seconds: serviceLevel.ringing.msecs / 1000,
            },
          ]
        : []),
      ...(serviceQuality
        ? [
            {
              key: 'serviceQuality',
              value: percentText(sum.serviceQuality),
              args: [],
              hint: 'service-quality.hint',
              seconds: serviceQuality.ringing.msecs / 1000,
            },
          ]
        : []),
    ];
  });

  protected readonly lists = computed(() => {
    const { max, call, avg } = this.configUserSummary();
    return [
      this.compare(call, others[call], { call: others[call] }),
      this.compare('missedRatio'),
      this.compare(`avg.${avg}`, `avg.${others[avg]}`, { avg: others[avg] }),
      this.compare(`max.${max}`, `max.${others[max]}`, { max: others[max] }),
    ];
  });

  private compare(key: Measure, otherKey?: Measure, other: Partial<SummaryItemUserConfig> = {}) {
    return { key, otherKey, other, routes: topRoutes(this.stats(), key) };
  }
}
