import { inject } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

/** Whether the user may change all of these, which belong to what a form shows; the server has the last word. */
export function mayWrite(className: string, ids: readonly (EntityId | undefined)[]): boolean {
  const displays = inject(EntityDisplayService);
  return ids.every((id) => displays.get(className, id)?.rights?.includes('ReadWrite') ?? true);
}
