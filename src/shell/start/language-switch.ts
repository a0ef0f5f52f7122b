import { DestroyRef, inject } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { onPageEnd } from '#foundation/contract/helpers';
import type { TranslateService } from '#foundation/contract/texts';
import type { LogoutService } from '#host/contract/logout';
import { ReloadHelperService } from '#ui/frame/contract/reload';

/** What is said at the end of a call has to reach the window with the connection. */
const farewellMsecs = 100;

/**
 * A switch of the language begins the windows anew, so it must not cost a call, an upload or, where the server is out of
 * reach, the window itself.
 */
export function followLanguage(
  texts: TranslateService,
  logout: Pick<LogoutService, 'confirmLogoutOrClose'> | null,
  inApiWindow: boolean,
  canReload: () => Promise<boolean>,
): void {
  const reload = inject(ReloadHelperService);
  const ends = inject(DestroyRef);
  const { usedLanguage } = texts;
  // The Api window only follows the others, where the user has been asked already.
  const guard = inApiWindow ? null : logout;
  texts.languageSwitchConfirmation = guard
    ? async () => (await canReload()) && guard.confirmLogoutOrClose('LanguageSwitch')
    : undefined;
  ends.onDestroy(() => {
    texts.languageSwitchConfirmation = undefined;
  });
  ends.onDestroy(
    texts.onLanguageChange.on((language) => {
      if (language !== usedLanguage && !inApiWindow) reload.requestReload('LanguageChange');
    }),
  );
  reload.onReload.on((reason) => {
    // Its page holds the connection, and speaks the new language already.
    if (reason === 'LanguageChange' && inApiWindow) return;
    onPageEnd.trigger();
    systemClock.after(farewellMsecs, () => location.reload());
  });
}
