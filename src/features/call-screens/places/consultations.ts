import { Injectable, inject, signal } from '@angular/core';
import { type Call, callHasCallId, callType } from '#features/calls/contract/call-model';
import { CallPlaces, isRunning } from './call-places';

/** Knows whom the user asks about which call, to connect both afterwards. */
@Injectable({ providedIn: 'root' })
export class CallConsultations {
  private readonly places = inject(CallPlaces);
  /** The ids of two calls each: the one in question, and the one to whoever was asked. */
  private readonly questions = signal<readonly (readonly [string, string])[]>([]);
  private readonly awaited = signal<string | undefined>(undefined);

  /** The user has called somebody else about it, which counts for as long as both calls do. */
  asked(call: Call, colleague: Call): void {
    const open = this.questions().filter((ids) => ids.every((id) => this.running(id)));
    this.questions.set([...open, [call.callId, colleague.callId]]);
    this.awaited.set(colleague.callId);
  }

  /** The keyboard goes on at the new call, once there is something to press. */
  takesKeyboard(call: Call): boolean {
    const id = this.awaited();
    return !!id && callHasCallId(call, id);
  }

  hasKeyboard(): void {
    this.awaited.set(undefined);
  }

  /** With whom the user talks about the call, or about whom they talk with this one. */
  otherOf(call: Call): Call | undefined {
    for (const [one, other] of this.questions()) {
      const pair = [this.running(one), this.running(other)];
      const at = pair.findIndex((each) => each?.callId === call.callId);
      if (at >= 0 && pair[1 - at]) return pair[1 - at];
    }
    // Whoever calls somebody while another one waits has the same in mind.
    const [first, called, third] = this.places.calls().filter(isRunning);
    if (!first || !called || third || callType(called) !== 'Outgoing') return undefined;
    if (call.callId === called.callId) return first;
    return call.callId === first.callId ? called : undefined;
  }

  private running(id: string): Call | undefined {
    return this.places.calls().find((call) => call.status !== 'Closed' && callHasCallId(call, id));
  }
}
