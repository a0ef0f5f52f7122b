import { Component, computed, inject, input, signal } from '@angular/core';
import { callQuickFilters, TimelineFilter, TimelineQuickFilter } from '#features/timeline/contract/filter';
import { TimelineOpenService, timelineApp } from '#features/timeline/contract/open';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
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
      <h3 class="title grow">{{ 'app.callcenter.history.headline' | translate }}</h3>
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
        <input type="checkbox" class="check" [checked]="answeringMachine()" (change)="answeringMachine.set(!answeringMachine())" />
        {{ 'app.callcenter.history.answeringMachine' | translate }}
      </label>
    </div>
    <inline-app [appType]="type" [appSettings]="settings()" />
  `,
  styles: 'inline-app { display: block; position: relative; height: 24rem; overflow: auto; }',
})
export class CcHistoryComponent {
  readonly item = input.required<CcHistoryConfigItem>();

  protected readonly state = inject(DashboardState);
  private readonly timelines = inject(TimelineOpenService);
  private readonly rights = inject(RightsService);
  protected readonly mayReadCallbacks = this.rights.hasRight('ReadCallbackRequests');
  protected readonly type = timelineApp;
  protected readonly statuses = callbackFilters;
  protected readonly answeringMachine = signal(false);
  protected readonly view = computed(() => this.state.viewOf('History', this.item().id));

  protected readonly settings = computed(() => {
    const config = this.state.selectedConfig();
    const mayRead = this.rights.hasRight.bind(this.rights);
    const callsFilter = TimelineFilter.createDefaultFilter(mayRead, this.opened).with({
      routeIds: config ? routesOfItem(this.item(), config) : [],
      callbackRequestStatus: this.mayReadCallbacks ? this.view().callbackRequest : undefined,
      voipCallStatus: this.answeringMachine() ? 'VoiceBox' : 'All',
    });
    const filter = new TimelineQuickFilter({
      callsFilter,
      quickFilters: new Set(callQuickFilters),
      // The same for the same choice, or the timeline would begin anew with every figure.
      historyDate: this.opened,
    });
    return { ...this.timelines.createSettings('Calls', filter), hideFilterButton: true };
  });
  private readonly opened = new Date();
}
