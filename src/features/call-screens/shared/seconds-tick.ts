import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map, share } from 'rxjs';

/** The same for all, so that they count together. */
const seconds = interval(1000).pipe(
  map(() => Date.now()),
  share(),
);

export const secondsTick = (): Signal<number> => toSignal(seconds, { initialValue: Date.now() });
