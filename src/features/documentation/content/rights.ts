import type { UserRight } from '#api/messages/roles';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Documentation');

/** Whether somebody has all of the rights that a topic or a part of it asks for; a name that no right has is none. */
export function hasRights(names: unknown, hasRight: (right: UserRight) => boolean): boolean {
  if (names === undefined || names === null) return true;
  const list = typeof names === 'string' ? names.split(/, ?/) : names;
  if (Array.isArray(list)) return list.every((name) => hasRight(name));
  log.w(`Invalid type of value list for rights check: ${JSON.stringify(names)}`)();
  return false;
}
