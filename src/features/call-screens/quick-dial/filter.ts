import { getDialTargetKind, type QuickDial, type QuickdialMode } from '#features/calls/contract/quick-dial';

export interface QuickDialFilter {
  /** All of them, unless said otherwise; a key that does nothing yet is always shown. */
  readonly kinds?: readonly QuickdialMode[];
  readonly term?: string;
}

export function filterQuickDials(
  keys: readonly QuickDial[],
  { kinds, term = '' }: QuickDialFilter,
): readonly QuickDial[] {
  const wanted = term.trim().toLowerCase();
  return keys.filter((key) => {
    const kind = getDialTargetKind(key);
    if (kinds && kind && !kinds.includes(kind)) return false;
    return [key.displayName, key.targetNumber].some((text) => (text ?? '').toLowerCase().includes(wanted));
  });
}

/** Where a key goes among all of them, when it was moved among those that are shown. */
export function moveKey<T>(all: readonly T[], shown: readonly T[], from: number, to: number): readonly T[] {
  const [moved, place] = [shown[from], shown[to]];
  if (moved === undefined || place === undefined || from === to) return all;
  const at = all.indexOf(place);
  return all.filter((key) => key !== moved).toSpliced(at, 0, moved);
}
