import { computed, inject, type Signal } from '@angular/core';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { PlatformInfo } from '#foundation/contract/client';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { Situation } from './steps/step';

/** Follows the user's rights, as they may change while the tour runs. */
export function followSituation(): Signal<Situation> {
  const rights = dataEventToSignal(inject(RightsService).onRights);
  const callCenter = inject(CcHelperService, { optional: true });
  const dashboard = callCenter && dataEventToSignal(callCenter.callCenterDashboardAccessAllowed);
  const touch = PlatformInfo.isTouch();
  const desktop = DesktopShellFlags.desktopHost;
  return computed(() => {
    const chat = !!rights()?.has('XmppSend');
    const rooms = chat && !!rights()?.has('ReadOwnChatRooms');
    return {
      chat,
      noChat: !chat,
      rooms,
      noRooms: !rooms,
      dashboard: !!dashboard?.(),
      desktop,
      browser: !desktop,
      touch,
      pointer: !touch,
    };
  });
}
