import { computed, effect, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { LogoutService } from '#host/contract/logout';
import { TranslateTitlePipe } from '#ui/frame/shared/translate-title';
import { LayoutManagerImpl } from '../layout/layout-manager';

/** A logout, another language and a reload ask before they cost what somebody has typed in this window. */
export function guardInput(): void {
  const logout = inject(LogoutService, { optional: true });
  if (!logout) return;
  const { unsavedApps } = inject(LayoutManagerImpl);
  const texts = inject(TranslateService);
  const titles = new TranslateTitlePipe();
  const names = computed(() =>
    unsavedApps()
      .map((app) => titles.transform(app.titleInfo()))
      .join(', '),
  );
  effect((onCleanup) => {
    if (unsavedApps().length)
      onCleanup(logout.preventLogout(texts.getTranslation('logoutConfirmation.unsaved', names())));
  });
}
