import type { CallDeviceSettings } from '../../calls/contract/call-control-settings';
import { dndWithoutMessage } from '../../people/contract/status-messages';

/** What others read of the user's phones: each of the two states has a message of its own. */
export function phoneMessage(
  settings: Pick<CallDeviceSettings, 'dndMessage' | 'onlineMessage'> | undefined,
  dnd: boolean,
): string {
  const { dndMessage, onlineMessage = '' } = settings ?? {};
  return dnd ? dndMessage || dndWithoutMessage : onlineMessage;
}
