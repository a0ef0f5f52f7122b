import { Component, computed, inject, input } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { clockTime } from '#foundation/format/short-duration';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcSummaryConfigItem } from '../model/items';
import type { SummaryItemUserConfig } from '../model/user-config';
import { percentText } from '../statistics/figures';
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
    <section class="card stat" [class.tone-warning]="sum.waiting">
      <h3 class="muted">{{ 'app.callcenter.summary.ringing' | translate }}</h3>
      <p class="display">{{ sum.waiting }}</p>
      <p class="caption muted">
        @if (sum.longestWaitingCallStart; as since) {
          {{ 'app.callcenter.summary.longestWaiting' | translate }} <cc-time [since]="since" />
        } @else { {{ 'app.callcenter.summary.nobodyWaits' | translate }} }
      </p>
    </section>
    @for (tile of tiles(); track tile.key) {
      <section class="card stat">
        <h3 class="muted">{{ 'app.callcenter.summary.' + tile.key | translate }}</h3>
        <p class="display">{{ tile.value }}</p>
        <p class="caption muted">{{ 'app.callcenter.summary.' + tile.key + '.detail' | translate: tile.args[0] : tile.args[1] : tile.args[2] }}</p>
      </section>
    }
    @if (stats().length > 1) {
      @for (list of lists(); track list.key) {
        <section class="card" style="--span: 4">
          <div class="card-head">
            <h3 class="title cut">{{ 'app.callcenter.summary.top.' + list.key | translate }}</h3>
            <button type="button" class="btn btn-quiet btn-s push" (click)="state.updateUserConfig(configSummary(), list.other)">
              {{ 'app.callcenter.summary.top.' + list.otherKey | translate }}
            </button>
          </div>
          @for (entry of list.routes; track entry.routeId) {
            <div class="row">
              <b class="num">{{ entry.text }}</b>
              <button type="button" class="row-main" (click)="timelines.openCallsForRouteId(entry.routeId)">
                <cc-route-name [routeId]="entry.routeId" />
              </button>
            </div>
          } @empty { <p class="muted">{{ 'app.callcenter.summary.noCalls' | translate }}</p> }
        </section>
      }
    }
  `,
  styles: '.row > b { min-width: 3rem; }',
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
    const { total, accepted, acceptedRatio, missed, toExternal, ...sum } = this.summary();
    const { serviceLevel, serviceQuality } = this.state.selectedConfig() ?? {};
    return [
      { key: 'accepted-calls', value: percentText(acceptedRatio), args: [accepted, total, missed] },
      { key: 'ringDuration', value: clockTime(sum.avgRing), args: [clockTime(sum.maxRing)] },
      { key: 'voiceDuration', value: clockTime(sum.avgVoice), args: [clockTime(sum.maxVoice), toExternal] },
      ...(serviceLevel ? [{ key: 'serviceLevel', value: percentText(sum.serviceLevel), args: [] }] : []),
      ...(serviceQuality
        ? [{ key: 'serviceQuality', value: percentText(sum.serviceQuality), args: [] }]
        : []),
    ];
  });

  protected readonly lists = computed(() => {
    const { max, call, avg } = this.configUserSummary();
    return [
      this.compare(call, others[call], { call: others[call] }),
      this.compare(`avg.${avg}`, `avg.${others[avg]}`, { avg: others[avg] }),
      this.compare(`max.${max}`, `max.${others[max]}`, { max: others[max] }),
    ];
  });

  private compare(key: Measure, otherKey: Measure, other: Partial<SummaryItemUserConfig>) {
    return { key, otherKey, other, routes: topRoutes(this.stats(), key) };
  }
}
