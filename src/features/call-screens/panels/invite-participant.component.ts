import { Component, inject, input, output, signal } from '@angular/core';
import { type Call, callHasCallId } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { beginCall } from './begin-call';
import { FindNumberComponent } from './find-number.component';
import { focusField } from './focus-field';

/** Brings somebody into the user's conference by calling. */
@Component({
  selector: 'invite-participant',
  imports: [FindNumberComponent, TranslatePipe],
  template: `
    <form (submit)="$event.preventDefault(); found.isNumber() && invite()">
      <find-number #found [(term)]="term" (chosen)="invite($event)">
        @if (found.isNumber()) {
          <button class="btn btn-solid" type="submit">
            <i class="icon icon-phone" aria-hidden="true"></i>{{ 'activecall.invite.call' | translate }}
          </button>
        }
      </find-number>
    </form>
  `,
})
export class InviteParticipantComponent {
  readonly conference = input.required<Call>();
  readonly done = output();

  protected readonly term = signal('');
  private readonly actions = inject(CallControlMenu);

  constructor() {
    focusField();
  }

  protected invite(number = this.term().trim()): void {
    const conference = this.conference();
    void this.actions.run(() => callInto(this.actions.control, conference, number), {
      key: 'activecall.invite.failed',
      args: number,
    });
    this.done.emit();
  }
}

/** The new call joins as soon as it is answered. Of one that isn't, its own card tells, and the conference goes on. */
async function callInto(
  control: Pick<
    CallControlService,
    'addToConference' | 'initiateCall' | 'muteLocal' | 'ownActiveCalls' | 'unhold'
  >,
  conference: Call,
  number: string,
): Promise<boolean> {
  const begun = await beginCall(control, number);
  if (begun?.isWebRtcCall && conference.callActionInfo.muteLocal)
    await control.muteLocal(begun, 'muted in the conference');
  const invited = (calls: readonly Call[]) =>
    calls.find((call) => !!begun && callHasCallId(call, begun.callId));
  const { calls } = await control.ownActiveCalls.awaitChecked(
    (list) => invited(list.calls)?.status !== 'Connecting',
  );
  const guest = invited(calls);
  if (guest?.status === 'Open') return control.addToConference([guest, conference]);
  const held = calls.find((call) => callHasCallId(call, conference.callId));
  const isFree = conference.state === 'Open' && calls.every(({ state }) => state !== 'Open');
  return !isFree || !held?.callActionInfo.canUnhold || control.unhold(held);
}
