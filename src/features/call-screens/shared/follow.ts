import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { EMPTY, type Observable, startWith, switchMap } from 'rxjs';

/** What is observed of one call at a time; another call begins with nothing known. */
export const followCall = <T>(
  callId: Signal<string>,
  observe: (callId: string) => Observable<T>,
  unknown: T,
): Signal<T> =>
  toSignal(
    toObservable(callId).pipe(switchMap((id) => (id ? observe(id) : EMPTY).pipe(startWith(unknown)))),
    {
      initialValue: unknown,
    },
  );
