import { computed, DestroyRef, effect, inject } from '@angular/core';
import { isDocuAssociate } from '#features/documentation/contract/documentation-app';
import { TranslateService } from '#foundation/contract/texts';
import { LogoutService } from '#host/contract/logout';
import { TranslateTitlePipe } from '#ui/frame/shared/translate-title';
import { LayoutManagerImpl } from '../layout/layout-manager';

/** What is stored as soon as its field is left is stored when the page ends, too. The user may still stay. */
function leaveField(): void {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || field === document.body) return;
  field.blur();
  field.focus({ preventScroll: true });
}

/** A logout, another language and a reload ask before they cost what somebody has typed in this window. */
export function askBeforeLeaving(): void {
  addEventListener('beforeunload', leaveField, { capture: true });
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', leaveField, { capture: true }));
  const logout = inject(LogoutService, { optional: true });
  if (!logout) return;
  const layout = inject(LayoutManagerImpl);
  const texts = inject(TranslateService);
  const titles = new TranslateTitlePipe();
  const names = computed(() =>
    layout
      .unsavedApps()
      .filter((app) => !isDocuAssociate(app))
      .map((app) => titles.transform(app.titleInfo()))
      .join(', '),
  );
  effect((onCleanup) => {
    if (names()) onCleanup(logout.preventLogout(texts.getTranslation('logoutConfirmation.unsaved', names())));
  });
}
