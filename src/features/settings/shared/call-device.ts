import { computed, inject } from '@angular/core';
import {
  CallControlSettingsService,
  type CallDeviceType,
} from '#features/calls/contract/call-control-settings';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { bindRequest } from './binding';

/** With what the user calls. Another number is chosen before it is typed, and in force only after that. */
export function bindCallDevice() {
  const settings = inject(CallControlSettingsService);
  const inForce = dataEventToSignal(settings.callDeviceSettings);
  const chosen = dataEventToSignal(settings.callControlSettings);
  return {
    type: bindRequest<CallDeviceType>(
      computed(() => (chosen()?.type === 'External' ? 'External' : inForce()?.type)),
      (type) => settings.setDeviceType(type),
    ),
    externalNumber: bindRequest<string>(
      computed(() => chosen()?.externalNumber),
      (externalNumber) => settings.updateSettings({ externalNumber }),
    ),
  };
}
