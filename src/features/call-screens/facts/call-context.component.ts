import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { type Call, callType, isFax, otherParty } from '#features/calls/contract/call-model';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { TranslatePipe } from '#ui/widgets/translate';
import { justificationOf } from '../shared/call-state';

/** How a call came here and why: forwarded by whom, over which of the user's lines, and what the caller wants. */
@Component({
  selector: 'call-context',
  imports: [TranslatePipe],
  template: `
    @if (via(); as forwarder) {
      <p class="line caption muted">
        <i class="icon icon-forward icon-s" aria-hidden="true"></i>
        <span class="cut">{{ 'callCard.forwardedBy' | translate: forwarder.displayName || forwarder.internalNumber }}</span>
      </p>
    }
    @if (line(); as line) {
      <p class="line caption muted">
        <i [class]="'icon icon-s ' + line.icon" aria-hidden="true"></i>
        <span class="cut">{{ 'callCard.over' | translate: line.name }}</span>
      </p>
    }
    @if (reason(); as reason) {
      <p class="line caption muted">
        <i class="icon icon-info icon-s" aria-hidden="true"></i>
        <span class="cut" [title]="reason">{{ 'call-justification' | translate }} {{ reason }}</span>
      </p>
    } @else if (note(); as note) {
      <p class="line caption muted">
        <i class="icon icon-note icon-s" aria-hidden="true"></i><span class="cut" [title]="note">{{ note }}</span>
      </p>
    }
    @if (fax(); as report) {
      <p class="line caption muted">
        <i class="icon icon-fax icon-s" aria-hidden="true"></i><span class="cut" [title]="report">{{ report }}</span>
      </p>
    }
  `,
  styles: ':host { display: contents; }',
})
export class CallContextComponent {
  readonly call = input.required<Call>();

  private readonly displays = inject(EntityDisplayService);
  private readonly login = inject(LoginService);

  /** Also whom the user has called, when somebody else is to answer. */
  protected readonly via = computed(() => {
    const call = this.call();
    const { otherInitial: called } = call;
    // Nobody is another one on the mobile phone.
    const isOther = callType(call) === 'Outgoing' && called?.displayName !== otherParty(call)?.displayName;
    return call.forwarder ?? (isOther ? called : undefined);
  });
  /** A personal line says nothing new, nor does the one that the server uses to fetch the user's own phone. */
  protected readonly line = computed(() => {
    const call = this.call();
    if (call.calls[0]?.dialout) return undefined;
    const isIncoming = callType(call) === 'Incoming';
    const { routeId, displayName, pvxParticipant } = (isIncoming ? call.callee : call.caller) ?? {};
    const ownId = this.login.user.value?.userPersonId;
    const ownerId = pvxParticipant?.displayPersonId || ownId;
    // While it rings for a team, the line itself is called, and who answers has to name it.
    const isSaid = (line: string) => !isIncoming && line === displayName;
    const name = Number(routeId) > 0 ? this.displays.get('Route', routeId)?.fullDisplay : undefined;
    const ownName = this.displays.get('Person', ownId)?.fullDisplay;
    // The user may have passed the call on to somebody else's line.
    return name && ownerId === ownId && name !== ownName && !isSaid(name)
      ? { name, icon: DialTargetDisplayHelper.getRouteIconCss(this.displays, routeId) }
      : undefined;
  });
  protected readonly reason = computed(() => justificationOf(this.call()));
  protected readonly note = computed(() => {
    const { details, projectCode } = this.call().calls[0]?.callJournal ?? {};
    return details?.trim() || projectCode?.trim();
  });
  protected readonly fax = computed(() =>
    isFax(this.call()) ? this.call().calls[0]?.faxReportString : undefined,
  );
}
