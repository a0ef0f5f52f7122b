import { getDialTargetKind, type QuickDial, type QuickdialMode } from '#features/calls/contract/quick-dial';
import { EqualityHelper } from '#foundation/contract/equality';
import { fold, searchable } from '#foundation/search';

export interface QuickDialFilter {
  /** All of them, unless said otherwise; a key that does nothing yet is always shown. */
  readonly kinds?: readonly QuickdialMode[];
  readonly term?: string;
}

export function filterQuickDials(
  keys: readonly QuickDial[],
  { kinds, term = '' }: QuickDialFilter,
): readonly QuickDial[] {
  const wanted = fold(term.trim());
  return keys.filter((key) => {
    const kind = getDialTargetKind(key);
    if (kinds && kind && !kinds.includes(kind)) return false;
    return [key.displayName, key.targetNumber].some((text) => searchable(text ?? '').includes(wanted));
  });
}

/** The same key, although the server has told all of them anew since. */
export const placeOf = (keys: readonly unknown[], key: unknown) =>
  keys.findIndex((other) => EqualityHelper.equals(other, key));

/** Where a key goes among all of them, when it was moved among those that are shown. */
export function moveKey<T>(all: readonly T[], shown: readonly T[], from: number, to: number): readonly T[] {
  const [source, target] = [placeOf(all, shown[from]), placeOf(all, shown[to])];
  return source < 0 || target < 0 ? all : all.toSpliced(source, 1).toSpliced(target, 0, all[source]!);
}
