import { computed, linkedSignal, type Signal, type WritableSignal } from '@angular/core';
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

export interface RecordDraft<T> {
  /** What is stored, with the user's changes. */
  readonly current: Signal<T>;
  /** The user's changes alone. */
  readonly changes: Signal<Partial<T>>;
  readonly modified: Signal<boolean>;
  /** Somebody else has changed the same fields since, and saving would undo that. */
  readonly undoesOthers: Signal<boolean>;
  change(changes: Partial<T>): void;
  /** Gives up all changes; after saving only those that were sent, as the user may have gone on meanwhile. */
  drop(sent?: T): void;
}

interface Edit {
  readonly mine: unknown;
  /** What it was when the user began to change it. */
  readonly before: unknown;
}

/** The same for a record that is saved as a whole: its other fields go on showing what others store. */
export function recordDraftOf<T extends object>(
  stored: () => T,
  id: () => unknown = () => undefined,
): RecordDraft<T> {
  const edits = linkedSignal<unknown, ReadonlyMap<keyof T, Edit>>({
    source: id,
    computation: () => new Map(),
  });
  const changed = computed(() =>
    [...edits()].filter(([name, { mine }]) => !EqualityHelper.equals(mine, stored()[name])),
  );
  const changes = computed(
    () => Object.fromEntries(changed().map(([name, { mine }]) => [name, mine])) as Partial<T>,
  );
  return {
    current: computed(() => {
      const copy: T = Object.assign(Object.create(Object.getPrototypeOf(stored())), stored());
      return Object.assign(copy, changes());
    }),
    changes,
    modified: computed(() => changed().length > 0),
    undoesOthers: computed(() =>
      changed().some(([name, { before }]) => !EqualityHelper.equals(before, stored()[name])),
    ),
    change(changes) {
      const next = new Map(edits());
      for (const name of Object.keys(changes) as (keyof T)[]) {
        const [mine, now] = [changes[name], stored()[name]];
        // Whoever takes a change back wants what is stored, whatever that will be.
        if (EqualityHelper.equals(mine, now)) next.delete(name);
        else next.set(name, { before: now, ...next.get(name), mine });
      }
      edits.set(next);
    },
    drop(sent) {
      const kept = sent
        ? [...edits()].filter(([name, { mine }]) => !EqualityHelper.equals(mine, sent[name]))
        : [];
      edits.set(new Map(kept.map(([name, { mine }]) => [name, { before: sent?.[name], mine }])));
    },
  };
}
