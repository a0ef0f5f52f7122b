import { computed, Injectable, inject, signal } from '@angular/core';
import { type Call, otherParty, wentOn } from '#features/calls/contract/call-model';
import { CallControlService, type Forward } from '#features/calls/contract/calls';
import { targetOf } from '#features/calls/shared/forward-target';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { callName, type ShownState, shownState } from '../shared/call-state';
import { CallPlaces } from './call-places';

/** The user has talked to both, and left them to each other. */
interface Connection {
  readonly callId: string;
  readonly from: string;
  readonly to: string;
}

/** Says of calls that the user has passed on where they are. */
@Injectable({ providedIn: 'root' })
export class CallTransfers {
  private readonly places = inject(CallPlaces);
  private readonly forwards = dataEventToSignal(inject(CallControlService).forwards);
  private readonly connections = signal<readonly Connection[]>([]);

  connected(a: Call, b: Call): void {
    const [one, two] = [callName(a), callName(b)];
    this.connections.update((all) => [
      ...all.filter(({ callId }) => callId !== a.callId && callId !== b.callId),
      { callId: a.callId, from: one, to: two },
      { callId: b.callId, from: two, to: one },
    ]);
  }

  private readonly targets = computed(
    () =>
      new Map(
        this.forwards()?.map((forward) => [targetOf(forward, this.places.calls())?.callId, forward] as const),
      ),
  );

  /** It rings for somebody else, who was passed on to them. */
  isTarget(call: Call): boolean {
    return this.targets().has(call.callId);
  }

  /** It waits for somebody else, or has come back; hanging up would not send it there, but end it. */
  canTakeBack(call: Call): boolean {
    const { key } = this.stateOf(call);
    if (call.callActionInfo.canUnhold) return ['callCard.forwarding', 'callCard.back'].includes(key);
    return key === 'callCard.forwarding' && !!this.ringsFor(call);
  }

  /** To whom it is on its way. */
  ringsFor({ callId }: Call): Call | undefined {
    const forward = this.forwards()?.find((one) => one.callId === callId);
    return forward && targetOf(forward, this.places.calls());
  }

  /** What is said of a call first. */
  stateOf(call: Call): ShownState {
    const state = shownState(call);
    const isThis = ({ callId }: { readonly callId: string }) => callId === call.callId;
    const [connection, forward] = [this.connections().find(isThis), this.forwards()?.find(isThis)];
    const say = (key: string, name: string) => ({ ...state, key: `callCard.${key}`, name });
    if (wentOn(call)) {
      if (connection) return say('ended.connected', connection.to);
      if (forward) return say('ended.forwarded', this.nameOf(forward));
      const from = this.places
        .calls()
        .find(({ callId }) => callId === this.targets().get(call.callId)?.callId);
      return from ? say('ended.connected', callName(from)) : state;
    }
    if (!forward || call.state === 'Ended') return state;
    // Somebody waits, as when it rang for the first time.
    if (forward.back) return { ...say('back', this.nameOf(forward)), look: 'is-hold is-back' };
    return (targetOf(forward, this.places.calls())?.state ?? 'Ringing') === 'Ringing'
      ? say('forwarding', this.nameOf(forward))
      : state;
  }

  /** A quick dial key has a number only. */
  private nameOf(forward: Forward): string {
    const target = targetOf(forward, this.places.calls());
    const { internalNumber, externalNumber } = (target && otherParty(target)) ?? {};
    return target && [internalNumber, externalNumber].includes(forward.to) ? callName(target) : forward.to;
  }
}
