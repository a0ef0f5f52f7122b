import { Component, computed, inject, input } from '@angular/core';
import { CallControlService } from '#features/calls/contract/calls';
import { latestOf } from '#ui/frame/contract/signals';
import { StillMissingComponent } from '#ui/frame/shared/still-missing.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcActiveCallsConfigItem, WaitThresholds } from '../model/items';
import { routesOfItem } from '../model/routes-of';
import { nameOfParty, relevantCall, startOrOpenClientTime } from '../statistics/relevant-call';
import { RouteNameComponent } from './route-name.component';
import { TimeComponent } from './seconds';

/** Who waits and who talks on the dashboard's lines, at this moment. */
@Component({
  selector: 'cc-active-calls',
  imports: [RouteNameComponent, StillMissingComponent, TimeComponent, TranslatePipe],
  host: { class: 'card', style: '--span: 4' },
  template: `
    <div class="card-head">
      <h3 class="title">{{ 'app.callcenter.activeCalls' | translate }}</h3>
      <span class="muted num">{{ running() ? activeCalls().length : '–' }}</span>
      <button type="button" class="btn btn-icon btn-quiet btn-s push" [title]="'app.callcenter.activeCalls.orderBy.' + (configUserActiveCalls().oldestCallFirst ? 'oldest' : 'newest') | translate"
        [attr.aria-label]="'app.callcenter.activeCalls.orderBy.' + (configUserActiveCalls().oldestCallFirst ? 'oldest' : 'newest') | translate"
        (click)="state.updateUserConfig(item(), { oldestCallFirst: !configUserActiveCalls().oldestCallFirst })">
        <i [class]="'icon icon-' + (configUserActiveCalls().oldestCallFirst ? 'down' : 'up')" aria-hidden="true"></i>
      </button>
    </div>
    <div class="line">
      <div class="segments" role="group" [attr.aria-label]="'app.callcenter.activeCalls.filter.description' | translate">
        @for (filter of filters; track filter.key) {
          <button type="button" [attr.aria-pressed]="configUserActiveCalls().callStateFilter === filter.value"
            (click)="state.updateUserConfig(item(), { callStateFilter: filter.value })">
            {{ 'app.callcenter.activeCalls.filter.' + filter.key | translate }}
          </button>
        }
      </div>
    </div>
    <div class="calls" [attr.role]="activeCalls().length ? 'list' : null">
      @for (call of activeCalls(); track call.id) {
        <div class="row" role="listitem">
          <i [class]="'icon icon-' + (call.open ? 'phone' : 'phone-in')" [class.muted]="!call.open" aria-hidden="true"></i>
          <div class="row-main">
            <span class="row-name" [title]="call.from">{{ call.from || ('callCard.anonymous' | translate) }}</span>
            <small>
              @if (call.routeId) { <cc-route-name [routeId]="call.routeId" [agent]="call.open ? call.to : ''" /> }
              @else { {{ call.to }} }
            </small>
          </div>
          <span class="row-end"><cc-time [since]="call.since" [thresholds]="call.open ? undefined : call.thresholds" /></span>
        </div>
      } @empty {
        @if (running()) { <p class="muted">{{ 'app.callcenter.activeCalls.none' | translate }}</p> }
        @else { <still-missing text="app.callcenter.activeCalls.unknown" /> }
      }
    </div>
    <label class="choice caption muted">
      <input type="checkbox" class="check" [checked]="configUserActiveCalls().withInitialCallee"
        (change)="state.updateUserConfig(item(), { withInitialCallee: !configUserActiveCalls().withInitialCallee })" />
      {{ 'app.callcenter.activeCalls.withInitialCallee.description' | translate }}
    </label>
  `,
  styles: `
    :host { display: flex; flex-direction: column; gap: var(--space-2); content-visibility: auto; contain-intrinsic-size: auto 20rem; }
    .card-head { margin: 0; }
    .calls { flex: 1; }
  `,
})
export class CcActiveCallsComponent {
  readonly item = input.required<CcActiveCallsConfigItem>();

  protected readonly filters = [
    { key: 'all', value: undefined },
    { key: 'ringing', value: 'Ringing' },
    { key: 'accepted', value: 'Accepted' },
  ] as const;

  protected readonly state = inject(DashboardState);
  private readonly control = inject(CallControlService);
  protected readonly configUserActiveCalls = computed(() => this.state.viewOf('ActiveCalls', this.item().id));

  private readonly routeIds = computed(
    () => {
      const config = this.state.selectedConfig();
      return config ? routesOfItem(this.item(), config) : [];
    },
    { equal: (a, b) => a.join() === b.join() },
  );
  private readonly withInitialCallee = computed(() => this.configUserActiveCalls().withInitialCallee);
  protected readonly running = latestOf(() =>
    this.routeIds().length ? this.control.monitorCalls(this.routeIds(), this.withInitialCallee()) : undefined,
  );

  protected readonly activeCalls = computed(() => {
    const { oldestCallFirst, callStateFilter, withInitialCallee } = this.configUserActiveCalls();
    const { selectedAgentIds } = this.item();
    return (this.running()?.calls ?? [])
      .filter((call) => relevantCall(call, this.routeIds(), selectedAgentIds, withInitialCallee))
      .filter(({ status }) => !callStateFilter || (status === 'Open') === (callStateFilter === 'Accepted'))
      .sort((a, b) => (startOrOpenClientTime(a) - startOrOpenClientTime(b)) * (oldestCallFirst ? 1 : -1))
      .map((call) => {
        const routeId = Number(call.callee?.initialCallee?.routeId ?? call.callee?.routeId) || undefined;
        return {
          id: call.callId,
          open: call.status === 'Open',
          from: nameOfParty(call.caller),
          to: nameOfParty(call.callee),
          routeId,
          since: startOrOpenClientTime(call),
          thresholds: this.thresholdsOf(routeId),
        };
      });
  });

  private thresholdsOf(routeId: number | undefined): WaitThresholds | undefined {
    const items = this.state.selectedConfig()?.items ?? [];
    for (const item of items) {
      if (item.type === 'Route' && item.routeId === routeId) return item;
      if (item.type === 'Routes' && routeId && item.routeIds.includes(routeId)) return item;
    }
    return undefined;
  }
}
