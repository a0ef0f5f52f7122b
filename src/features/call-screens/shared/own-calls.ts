import { computed, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map, share } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CallControlMenu } from './call-control-menu';

const order = { Ringing: 0, Open: 1, Hold: 2, Ended: 3 };

/** The one that waits for an answer first. */
export function ownCalls(): Signal<readonly Call[]> {
  const list = dataEventToSignal(inject(CallControlMenu).control.ownActiveCalls);
  return computed(() => [...(list()?.calls ?? [])].sort((a, b) => order[a.state] - order[b.state]));
}

export const isRunning = ({ state }: Call) => state === 'Open' || state === 'Hold';

/** The same for all, so that they count together. */
const seconds = interval(1000).pipe(
  map(() => Date.now()),
  share(),
);

export const secondsTick = (): Signal<number> => toSignal(seconds, { initialValue: Date.now() });
