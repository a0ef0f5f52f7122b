import { inject, type Signal } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/**
 * What others read while the user may not be disturbed, and while that is over. Nothing for other people, who write
 * their own. Runs where `inject` works.
 */
export function ownMessages(personId: Signal<number>): (dnd: boolean) => string | undefined {
  const settings = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  return (dnd) => {
    const { dndMessage = '', onlineMessage = '' } = settings() ?? {};
    if (personId()) return undefined;
    return dnd ? dndMessage : onlineMessage;
  };
}
