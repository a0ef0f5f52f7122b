import { DestroyRef, inject } from '@angular/core';
import { osIntegrationSettings as settings } from '#features/settings/contract/os-integration-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { CallKeysService } from '#host/contract/call-keys';
import { WindowManagementService } from '#host/contract/windows';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { SettingsStoreService, type StoredSettingInfo } from '#ui/frame/contract/settings-store';

const log = getLogger('GlobalHotkeys');

/** Keys that the user has chosen for all programs. One window registers them, as each of them must act once. */
export function registerGlobalHotkeys(): void {
  const [hotkeys, store] = [inject(HotkeyService), inject(SettingsStoreService)];
  const [calls, windows] = [inject(CallKeysService), inject(WindowManagementService)];
  const updates = inject(VoipSettingsUpdateService);
  const ends = inject(DestroyRef);

  const bind = (info: StoredSettingInfo<string>, action: () => void) => {
    let remove: Remover = () => {};
    const setting = store.dataEvent(info);
    const stop = setting.on((keys) => {
      remove();
      remove = keys ? hotkeys.register(keys, action, { global: true }) : () => {};
    });
    ends.onDestroy(() => {
      stop();
      remove();
      setting.destroy();
    });
  };
  const rework = (type: 'Extend' | 'Stop') => () => {
    updates.updateReworking(0, type).catch((error) => log.reason(`${type} the wrap-up`, error)());
  };
  bind(settings.hotkeyDial, () => windows.dialMarkedNumber());
  bind(settings.hotkeyVcard, () => windows.scanMarkedCard());
  bind(settings.hotkeySearch, () => windows.triggerFocusGlobalSearch());
  bind(settings.hotkeyAcceptCall, () => calls.accept());
  bind(settings.hotkeyHangupCall, () => calls.hangUp());
  bind(settings.hotkeyMuteCall, () => calls.toggleMute());
  bind(settings.hotkeyExtendBusyReworking, rework('Extend'));
  bind(settings.hotkeyEndBusyReworking, rework('Stop'));
}
