import { computed, inject, type Signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { SettingsConditions } from '../contract/sections';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { ownDeskPhones } from '../telephony/desk-phones';
import { type Chapter, SETTINGS_CHAPTERS } from './chapters';

/** The chapters that this user has; runs where `inject` works. */
export function offeredChapters(profileOnly: Signal<boolean>): Signal<readonly Chapter[]> {
  const chapters = inject(SETTINGS_CHAPTERS);
  const features = inject(AccessCheckerService);
  const featuresKnown = dataEventToSignal(features.onReady);
  const rights = dataEventToSignal(inject(RightsService).onRights);
  const user = dataEventToSignal(inject(LoginService).user);
  const telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  const deskPhones = ownDeskPhones();
  return computed(() => {
    featuresKnown();
    const known = rights();
    const at: SettingsConditions = {
      hasRight: (right) => !!known?.has(right),
      isEnabled: (feature) => features.isEnabled(feature),
      desktop: DesktopShellFlags.desktopHost,
      phone: MobileNativeHelper.mobileNative,
      hasChatUser: !!user()?.userChatId,
      hasDeskPhones: !!deskPhones()?.length,
      telephony: telephony(),
    };
    return chapters.flatMap((chapter) => {
      const subs = chapter.subs.filter(
        ({ isAllowed, storageLocation }) =>
          (isAllowed?.(at) ?? true) && (!profileOnly() || storageLocation === 'Profile'),
      );
      return subs.length ? [{ ...chapter, subs }] : [];
    });
  });
}
