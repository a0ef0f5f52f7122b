import { Component, computed, inject, input, signal } from '@angular/core';
import type { VoipCallStatusType } from '#api/messages/call-history';
import { callQuickFilters, TimelineFilter, TimelineQuickFilter } from '#features/timeline/contract/filter';
import { TimelineOpenService, type TimelineSettings, timelineApp } from '#features/timeline/contract/open';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import type { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcHistoryConfigItem } from '../model/items';
import { routesOfItem } from '../model/routes-of';
import { callbackFilters } from '../model/user-config';

/** The latest calls of the lines, such as those that wait for a callback. */
@Component({
  selector: 'cc-history',
  imports: [InlineAppComponent, TranslatePipe],
  host: { class: 'card', style: '--span: 8' },
  template: `
    <div class="card-head">
      <h3 class="title">{{ 'app.callcenter.history.headline' | translate }}</h3>
      @if (mayReadCallbacks) {
        <span class="select">
          <select #callbacks class="input" [attr.aria-label]="'app.callcenter.history.callbacks' | translate"
            (change)="state.updateUserConfig(item(), { callbackRequest: $any(callbacks.value || undefined) })">
            <option value="">{{ 'generic.all' | translate }}</option>
            @for (status of statuses; track status) {
              <option [value]="status" [selected]="status === view().callbackRequest">{{ 'app.callcenter.history.callbacks.' + status | translate }}</option>
            }
          </select>
          <i class="icon icon-chevron-down" aria-hidden="true"></i>
        </span>
      }
      <label class="choice">
        <input type="checkbox" class="check" [checked]="answeringMachine()" (change)="begin(answeringMachine() ? 'All' : 'VoiceBox')" />
        {{ 'app.callcenter.history.answeringMachine' | translate }}
      </label>
    </div>
    <inline-app [appType]="type" [appSettings]="settings()" (onAppInitialized)="list.set($event)" />
  `,
  styles: `
    .card-head { flex-wrap: wrap; }
    .title { flex: 1 0 auto; }
    inline-app { display: block; position: relative; height: 24rem; margin-inline: calc(-1 * var(--space-2)); }
  `,
})
export class CcHistoryComponent {
  readonly item = input.required<CcHistoryConfigItem>();

  protected readonly state = inject(DashboardState);
  private readonly timelines = inject(TimelineOpenService);
  private readonly rights = inject(RightsService);
  protected readonly mayReadCallbacks = this.rights.hasRight('ReadCallbackRequests');
  protected readonly type = timelineApp;
  protected readonly statuses = callbackFilters;
  /** What the list begins with. The same until the next choice, or it would begin anew with every figure. */
  private readonly start = signal<{ readonly status: VoipCallStatusType; readonly opened: Date }>({
    status: 'All',
    opened: new Date(),
  });
  protected readonly list = signal<AppRef | undefined>(undefined);
  /** The list offers the same choice, and knows what holds. */
  protected readonly answeringMachine = computed(() => {
    const settings = this.list()?.appSettings() as TimelineSettings | undefined;
    const { callsFilter } = TimelineQuickFilter.fromJson(settings?.filter ?? {});
    return callsFilter?.voipCallStatus === 'VoiceBox';
  });
  protected readonly view = computed(() => this.state.viewOf('History', this.item().id));

  protected readonly settings = computed(() => {
    const config = this.state.selectedConfig();
    const { status, opened } = this.start();
    const mayRead = this.rights.hasRight.bind(this.rights);
    const callsFilter = TimelineFilter.createDefaultFilter(mayRead, opened).with({
      routeIds: config ? routesOfItem(this.item(), config) : [],
      callbackRequestStatus: this.mayReadCallbacks ? this.view().callbackRequest : undefined,
      voipCallStatus: status,
    });
    const filter = new TimelineQuickFilter({
      callsFilter,
      quickFilters: new Set(callQuickFilters),
      historyDate: opened,
    });
    return { ...this.timelines.createSettings('Calls', filter), hideFilterButton: true };
  });

  protected begin(status: VoipCallStatusType): void {
    this.start.set({ status, opened: new Date() });
  }
}
