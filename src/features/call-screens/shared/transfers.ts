import { effect, Injectable, inject, signal } from '@angular/core';
import { type Call, callHasCallId, callType } from '#features/calls/contract/call-model';
import { backAfterMsecs } from '#features/calls/contract/calls';
import { CallPlaces } from './call-places';
import { callName, type ShownState, shownState, wentOn } from './call-state';

interface Transfer {
  readonly callId: string;
  readonly from: string;
  readonly to: string;
  readonly since: number;
  /** The user has talked to both, and connected them. */
  readonly connects?: boolean;
}

const soonMsecs = 2000;

/** Remembers to whom the user has passed calls on, which the server does not tell. */
@Injectable({ providedIn: 'root' })
export class CallTransfers {
  private readonly places = inject(CallPlaces);
  private readonly transfers = signal<readonly Transfer[]>([]);
  /** The ids of two calls each: the one in question, and the one to whoever was asked. */
  private readonly questions = signal<readonly (readonly [string, string])[]>([]);

  constructor() {
    // The call that tells of it is forgotten soon.
    effect(() => {
      const refused = this.transfers().filter((transfer) => this.isRefused(transfer));
      if (refused.length) this.transfers.update((all) => all.filter((one) => !refused.includes(one)));
    });
  }

  forwarded(call: Call, to: string): void {
    const transfer = { callId: call.callId, from: callName(call), to, since: Date.now() };
    this.add(transfer);
    // Nobody has answered, and the user has the call back.
    setTimeout(() => {
      if (!this.callToTarget(transfer)) this.transfers.update((all) => all.filter((one) => one !== transfer));
    }, backAfterMsecs);
  }

  connected(a: Call, b: Call): void {
    const [one, two] = [callName(a), callName(b)];
    const both = { since: Date.now(), connects: true };
    this.add({ ...both, callId: a.callId, from: one, to: two });
    this.add({ ...both, callId: b.callId, from: two, to: one });
  }

  /** The user has called somebody else about it, which counts for as long as both calls do. */
  asked(call: Call, colleague: Call): void {
    const open = this.questions().filter((ids) => ids.every((id) => this.running(id)));
    this.questions.set([...open, [call.callId, colleague.callId]]);
    this.awaited.set(colleague.callId);
  }

  private readonly awaited = signal<string | undefined>(undefined);

  /** The keyboard goes on at the new call, once there is something to press. */
  takesKeyboard(call: Call): boolean {
    const id = this.awaited();
    return !!id && callHasCallId(call, id);
  }

  hasKeyboard(): void {
    this.awaited.set(undefined);
  }

  /** With whom the user talks about the call, or about whom they talk with this one. */
  consultationOf(call: Call): Call | undefined {
    for (const [one, other] of this.questions()) {
      const pair = [this.running(one), this.running(other)];
      const at = pair.findIndex((each) => each?.callId === call.callId);
      if (at >= 0 && pair[1 - at]) return pair[1 - at];
    }
    return undefined;
  }

  private running(id: string): Call | undefined {
    return this.places.calls().find((call) => call.status !== 'Closed' && callHasCallId(call, id));
  }

  /** It rings for somebody else, who was passed on to them. */
  isTarget(call: Call): boolean {
    return this.transfers().some((one) => !one.connects && this.callToTarget(one)?.callId === call.callId);
  }

  /** What is said of a call first. */
  stateOf(call: Call): ShownState {
    const state = shownState(call);
    const goesOn = wentOn(call);
    const transfer = this.transfers().find(({ callId }) => callId === call.callId);
    if (!transfer) {
      const other = goesOn && this.transfers().find((one) => this.callToTarget(one)?.callId === call.callId);
      return other ? { ...state, key: 'callCard.ended.connected', name: other.from } : state;
    }
    const { to: name, connects } = transfer;
    if (goesOn) return { ...state, key: `callCard.ended.${connects ? 'connected' : 'forwarded'}`, name };
    const isOnItsWay =
      call.state !== 'Ended' && !connects && (this.callToTarget(transfer)?.state ?? 'Ringing') === 'Ringing';
    return isOnItsWay ? { ...state, key: 'callCard.forwarding', name } : state;
  }

  private add(transfer: Transfer): void {
    this.transfers.update((all) => [...all.filter(({ callId }) => callId !== transfer.callId), transfer]);
  }

  private isRefused(transfer: Transfer): boolean {
    const target = transfer.connects ? undefined : this.callToTarget(transfer);
    return target?.state === 'Ended' && !wentOn(target);
  }

  /** Some servers ring the new one in the user's name, at once; what the user calls later is another matter. */
  private callToTarget({ callId, since }: Transfer): Call | undefined {
    const isTarget = (call: Call) =>
      call.callId !== callId &&
      callType(call) === 'Outgoing' &&
      Math.abs(call.startClientTime - since) < soonMsecs;
    return this.places.calls().find(isTarget);
  }
}
