import { Component, computed, inject, input } from '@angular/core';
import type { CallParticipant } from '../../../api/messages/active-calls';
import { popupForDialCard } from '../../people/contract/dial-card';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { injectSalutation } from '../../people/shared/salutation';
import { injectSendFax } from '../../people/shared/send-fax';
import { PopupAnchorDirective } from '../../shell/shared/popup-anchor';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { numberOf } from '../shared/describe-call';
import { NumberAreaDirective } from '../shared/number-area.directive';

/** Somebody who took part in a call; a click opens what can be done with them. */
@Component({
  selector: 'call-party',
  imports: [NumberAreaDirective, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    @if (name(); as known) {
      <button type="button" class="link" [clickPopup]="card" [numberArea]="number()">{{ salutation() }} {{ known }}</button>
      @if (party().faxDevice && sendFax && number(); as fax) {
        <button
          type="button"
          class="btn btn-icon btn-quiet btn-s"
          [text-tooltip]="'timeline.fax.sendTo' | translate: fax"
          (click)="sendFax(fax)"
        >
          <i class="icon icon-fax" aria-hidden="true"></i>
        </button>
      }
    } @else {
      <b>{{ 'timeline.call.participant.anonymous' | translate }}</b>
    }
  `,
  styles: `
    .link { color: inherit; font-weight: var(--weight-strong); text-align: start; }
  `,
})
export class CallPartyComponent {
  readonly party = input.required<CallParticipant>();

  /** Nobody talks to a fax machine. */
  protected readonly sendFax = injectSendFax();
  private readonly displays = inject(EntityDisplayService, { optional: true });
  protected readonly number = computed(() => numberOf(this.party()));
  protected readonly name = computed(() => {
    const { displayName, displayPersonId, displayCompanyId, anonymous } = this.party();
    if (anonymous) return undefined;
    const contact = displayPersonId || displayCompanyId;
    return displayName || this.displays?.get('Contact', contact)?.fullDisplay || this.number();
  });

  protected readonly salutation = injectSalutation(() => this.party().displayPersonId);

  protected readonly card = popupForDialCard(() => {
    const { displayPersonId: personId, displayCompanyId: companyId } = this.party();
    return { personId, companyId, phoneNumber: this.number() };
  });
}
