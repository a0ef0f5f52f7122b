import { DestroyRef, inject } from '@angular/core';
import { forgetLoginLink, loginSurroundings } from '#features/login/surroundings';
import { TranslateService } from '#foundation/contract/texts';
import { LogoutService } from '#host/contract/logout';
import type { LayoutManager } from '#ui/frame/contract/layout';
import { DialogService } from '#ui/widgets/dialog';

/** A mail's link to a new password, or to a conference as a guest, needs the login page, which the user doesn't see. */
export async function offerLoginPage({ onFullyLoaded }: Pick<LayoutManager, 'onFullyLoaded'>): Promise<void> {
  const { guest, resetId } = inject(loginSurroundings);
  if (!guest && !resetId) return;
  const [texts, dialogs, logout] = [inject(TranslateService), inject(DialogService), inject(LogoutService)];
  const session = inject(DestroyRef);
  const say = (key: string) => texts.getTranslation(`loginLink.${resetId ? 'password' : 'guest'}${key}`);
  await onFullyLoaded.awaitValue(true);
  const isWanted = await dialogs.ask({
    title: say(''),
    text: say('.text'),
    confirm: say('.confirm'),
    cancel: texts.getTranslation('logoutConfirmation.deny'),
  });
  if (isWanted) await logout.logout(true, false, 'UnencryptedCache');
  // After a logout, wherever it came from, the login page reads the same address.
  if (!session.destroyed) forgetLoginLink();
}
