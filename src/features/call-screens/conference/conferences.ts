import { Injectable, inject } from '@angular/core';
import { type Call, ownParty } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import type { Keeping } from '#features/webrtc/contract/webrtc';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { isSameConference } from './other-members';

/** Each member of a conference takes part through a call, and those between others are known here, too. */
@Injectable({ providedIn: 'root' })
export class Conferences {
  private readonly known = dataEventToSignal(inject(CallControlService).ownGroupCalls);

  /** All of them, the given one first. */
  togetherWith(call: Call): readonly Call[] {
    const others = this.known()?.calls.filter(
      (other) => other.callId !== call.callId && isSameConference(other, call),
    );
    return [call, ...(others ?? [])];
  }

  /** Whichever of the user's own is recorded, or written down. */
  keptOf(call: Call, how: Keeping): Call | undefined {
    return this.togetherWith(call).find((one) => one.callActionInfo[how] && ownParty(one));
  }
}
