import { effect, type Signal, signal, untracked } from '@angular/core';
import { entriesOf } from '../service/containers';
import type { TimelineModel } from './timeline-model';

/** With more than that, a conversation needs no introduction, and the user no welcome. */
const fewEntries = (model: TimelineModel) => (model.type() === 'Own' ? 0 : 3);

/** Whether next to nothing had happened when the timeline opened; it stays so while the conversation goes on. */
export function followBeginning(model: TimelineModel): Signal<boolean | undefined> {
  const isBeginning = signal<boolean | undefined>(undefined);
  effect(() => {
    const days = model.result()?.values;
    const isComplete = !model.waiting() && !model.loading() && !model.failed().length;
    if (untracked(isBeginning) !== undefined || !days || !isComplete) return;
    const count = entriesOf(days).length;
    if (count > untracked(() => fewEntries(model))) isBeginning.set(false);
    else if (!model.haveMore()) isBeginning.set(true);
  });
  return isBeginning.asReadonly();
}
