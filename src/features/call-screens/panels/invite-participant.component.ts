import { Component, computed, inject, input, output, signal } from '@angular/core';
import { type Call, callType } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../shared/call-control-menu';
import { FindNumberComponent, isDiallable } from './find-number.component';
import { focusField } from './focus-field';

/** Brings somebody into the user's conference by calling. */
@Component({
  selector: 'invite-participant',
  imports: [FindNumberComponent, TranslatePipe],
  template: `
    <form (submit)="$event.preventDefault(); isNumber() && invite()">
      <find-number [(term)]="term" (chosen)="invite($event)">
        @if (isNumber()) {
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
  protected readonly isNumber = computed(() => isDiallable(this.term()));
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

/** The new call joins as soon as it is answered; a call that is not answered is told by its own card. */
async function callInto(
  control: Pick<CallControlService, 'ownActiveCalls' | 'initiateCall' | 'addToConference'>,
  conference: Call,
  number: string,
): Promise<boolean> {
  const known = new Set(control.ownActiveCalls.value?.calls.map(({ callId }) => callId));
  const find = (calls: readonly Call[]) =>
    calls.find((call) => !known.has(call.callId) && callType(call) === 'Outgoing');
  await control.initiateCall({ number });
  const { calls } = await control.ownActiveCalls.awaitChecked((list) => {
    const call = find(list.calls);
    return !!call && call.status !== 'Connecting';
  });
  const call = find(calls);
  return call?.status !== 'Open' || control.addToConference([call, conference]);
}
