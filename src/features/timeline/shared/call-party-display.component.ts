import { Component, computed, inject, input } from '@angular/core';
import type { EntityId } from '#api/contract/messages';
import type { CallParticipant } from '#api/messages/active-calls';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { injectSalutation } from '#features/people/shared/salutation';
import { injectSendFax } from '#features/people/shared/send-fax';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { numberOf, speakerOf } from './describe-call';
import { NumberAreaDirective } from './number-area.directive';
import { injectLocalOwner, injectPartyName } from './party-name';

/** Somebody who took part in a call; a click opens what can be done with them. */
@Component({
  selector: 'call-party-display',
  imports: [NumberAreaDirective, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  template: `
    @if (name(); as known) {
      <button type="button" class="link" [clickPopup]="card" [phone-number-location-tooltip]="number()">{{ salutation() }} {{ known }}</button>
      @if (icon(); as kind) { <i [class]="'icon icon-s muted ' + kind" aria-hidden="true"></i> }
      @if (company(); as company) { <span class="muted">&ngsp;{{ company }}</span> }
      @if (numberBeside(); as outside) { <span class="muted num beside">&ngsp;{{ outside }}</span> }
      @if (spokenBy(); as who) { <span class="muted">&ngsp;({{ who }})</span> }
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
    .link + .muted { margin-inline-start: 0.375em; }
    .icon.muted { vertical-align: middle; }
    @container (width < 34rem) {
      .beside { display: none; }
    }
    /* Big enough for a finger, and no reason for the line to grow. */
    .btn { margin-block: -1rem; vertical-align: middle; }
  `,
})
export class CallPartyDisplayComponent {
  readonly party = input.required<CallParticipant>();
  /** Somebody has answered there. */
  readonly answered = input(false);

  /** Nobody talks to a fax machine. */
  protected readonly sendFax = injectSendFax();
  private readonly displays = inject(EntityDisplayService, { optional: true });
  private readonly companyOf = injectOutsideCompany();
  protected readonly number = computed(() => numberOf(this.party()));
  private readonly owner = injectLocalOwner(this.party);
  protected readonly name = injectPartyName(this.party, this.owner);
  /** Which of their numbers it was; colleagues have one line. */
  protected readonly numberBeside = computed(() => {
    const number = this.number();
    const isSaid = !number || number === this.name() || PhonenumberHelper.isSpecialNumber(number);
    return this.party().externalNumber && !isSaid ? number : undefined;
  });
  /** What is no person. */
  protected readonly icon = computed(() => {
    const { displayPersonId, displayCompanyId, externalNumber, routeId } = this.party();
    if (displayPersonId > 0) return undefined;
    if (externalNumber) return displayCompanyId > 0 ? 'icon-company' : undefined;
    return this.displays && Number(routeId) > 0
      ? DialTargetDisplayHelper.getRouteIconCss(this.displays, routeId)
      : undefined;
  });
  /** Of those who are not colleagues. */
  protected readonly company = computed(() => {
    const { displayPersonId, displayCompanyId } = this.party();
    const known = displayPersonId > 0 && this.companyOf(displayCompanyId)?.fullDisplay;
    const company = known || this.owner()?.companyName;
    return company && !this.name()?.includes(company) ? company : undefined;
  });

  /** The person on a line of many, and the device where the server wants it shown. */
  protected readonly spokenBy = computed(() => {
    const party = this.party();
    const [deviceId, ...otherDevices] = party.activeDeviceIds ?? [];
    const nameOf = (type: string, id: EntityId | undefined) => this.displays?.get(type, id)?.fullDisplay;
    const speaker = speakerOf(party);
    // They may have had another name then.
    const isSaid = speaker === party.displayPersonId;
    const person = this.answered() && !isSaid ? nameOf('Contact', speaker) : undefined;
    const device = party.showDevice && !otherDevices.length ? nameOf('Device', deviceId) : undefined;
    return [person === this.name() ? undefined : person, device].filter(Boolean).join(', ');
  });

  protected readonly salutation = injectSalutation(() => this.party().displayPersonId);

  protected readonly card = popupForDialCard(() => {
    const { displayPersonId: personId, displayCompanyId: companyId } = this.party();
    return { personId, companyId, phoneNumber: this.number() };
  });
}
