import { effect, type Signal, signal, untracked } from '@angular/core';
import type { TimelineModel } from './timeline-model';

/** A conversation with more than that needs no introduction. */
const fewEntries = 3;

/** Whether next to nothing had happened when the timeline opened; it stays so while the conversation goes on. */
export function followBeginning(model: TimelineModel): Signal<boolean | undefined> {
  const isBeginning = signal<boolean | undefined>(undefined);
  effect(() => {
    const days = model.result()?.values;
    if (untracked(isBeginning) !== undefined || !days || model.waiting() || model.loading()) return;
    const count = days.flatMap(({ groups }) => groups).flatMap(({ entries }) => entries).length;
    if (count > fewEntries) isBeginning.set(false);
    else if (!model.haveMore()) isBeginning.set(true);
  });
  return isBeginning.asReadonly();
}
