import { ResponseListUpdate } from '#api/messages/data-access';
import type { Entity } from './store';

/** What turns the list that a subscriber holds into the present one, position by position. */
export function changedRows(before: readonly Entity[], now: readonly Entity[]): ResponseListUpdate[] {
  const positions = Array.from({ length: Math.max(before.length, now.length) }, (_, index) => index);
  return positions
    .filter((index) => !before[index] || !now[index]?.equals(before[index]))
    .map((index) => ResponseListUpdate.of({ index, entity: now[index] }));
}
