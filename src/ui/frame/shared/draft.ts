import { linkedSignal, type WritableSignal } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';

/** Shows what is stored, and from the first change on what the user makes of it, whatever is pushed meanwhile; another subject, by its id, begins anew. */
export function draftOf<T>(stored: () => T, id: () => unknown = () => undefined): WritableSignal<T> {
  return linkedSignal<{ readonly id: unknown; readonly stored: T }, T>({
    source: () => ({ id: id(), stored: stored() }),
    computation: (now, before) => {
      const isChanged = !!before && !EqualityHelper.equals(before.value, before.source.stored);
      return isChanged && before.source.id === now.id ? before.value : now.stored;
    },
  });
}
