import type { UserRight } from '#api/messages/roles';
import type { WindowHotkey } from '#ui/frame/contract/app-settings';
import { extendingRights } from './may-rework';

/** What works inside a window, in the order in which people read of it. */
export const windowHotkeys: readonly WindowHotkey[] = [
  'hotkeyFocusGlobalSearch',
  'hotkeyNextTab',
  'hotkeyPrevTab',
  'hotkeyNextHistoryTab',
  'hotkeyPrevHistoryTab',
  'hotkeyCycleAreas',
];

/** Whoever has no time after calls can neither extend nor end it. */
export function mayUseHotkey(name: string, hasRight: (right: UserRight) => boolean): boolean {
  if (name === 'hotkeyEndBusyReworking') return hasRight('StopBusyReworking');
  return name !== 'hotkeyExtendBusyReworking' || extendingRights.some(hasRight);
}
