import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { HistoryCall } from '#api/messages/call-history';
import { describeCall } from '#features/timeline/shared/describe-call';
import { injectPartyName } from '#features/timeline/shared/party-name';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForDialCard } from '../contract/dial-card';
import { RowCallButtonComponent } from '../list/call-button.component';
import { RecentTimes } from './recent-times';

/** A past call; a click opens what can be done with whoever was at the other end. */
@Component({
  selector: 'recent-call-row',
  imports: [KeyListItemDirective, PopupAnchorDirective, RowCallButtonComponent, TranslatePipe],
  template: `
    <div class="row">
      <span [class]="'entry-icon ' + shown().tone" [title]="'timeline.call.' + shown().outcome | translate">
        <i [class]="'icon ' + shown().icon" aria-hidden="true"></i>
      </span>
      <button type="button" ui-key-item class="row-main" [clickPopup]="card">
        <span class="row-name" [title]="name()">{{ name() || ('timeline.call.participant.anonymous' | translate) }}</span>
        <small>{{ 'timeline.call.' + shown().outcome | translate }}</small>
      </button>
      <span class="row-end">
        <row-call-button [number]="shown().callbackNumber" [name]="name()" />
        {{ times.format(call().startTime) }}
      </span>
    </div>
  `,
})
export class RecentCallRowComponent {
  readonly call = input.required<HistoryCall>();

  protected readonly times = inject(RecentTimes);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  protected readonly shown = computed(() => {
    const { userPersonId = 0, userVisibleGroupIds = [] } = this.user() ?? {};
    return describeCall(this.call(), { personId: userPersonId, groupIds: new Set(userVisibleGroupIds) });
  });
  protected readonly name = injectPartyName(() => this.shown().parties[0]);
  protected readonly card = popupForDialCard(() => {
    const { displayPersonId: personId, displayCompanyId: companyId } = this.shown().parties[0] ?? {};
    return { personId, companyId, phoneNumber: this.shown().callbackNumber };
  });
}
