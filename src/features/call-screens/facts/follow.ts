import { computed, type Signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { latestOf } from '#ui/frame/contract/signals';

/** What is observed of one call at a time; another call begins with nothing known. */
export function followCall<T>(
  callId: Signal<string>,
  observe: (callId: string) => Observable<T>,
  unknown: T,
): Signal<T> {
  const latest = latestOf(() => (callId() ? observe(callId()) : undefined));
  return computed(() => latest() ?? unknown);
}
