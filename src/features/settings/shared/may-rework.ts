import type { UserRight } from '#api/messages/roles';

/** Any of them lengthens the time after a call. */
export const extendingRights = [
  'StartBusyReworking',
  'ExtendBusyReworking',
  'ExtendBusyReworkingOnce',
] as const satisfies readonly UserRight[];

/** Whether the user decides about the time after a call. */
export const mayRework = (rights: { hasRight(right: UserRight): boolean }): boolean =>
  [...extendingRights, 'StopBusyReworking' as const].some((right) => rights.hasRight(right));
