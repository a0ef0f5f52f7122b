import { computed, effect, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { EmbeddedInfo } from '../../../foundation/contract/client';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { applyBranding } from '../../login/branding/apply-branding';
import { CustomBrandingService } from '../../login/branding/branding-service';
import { mediaSignal } from '../../widgets/media';
import { AppSettingsService } from '../contract/app-settings';
import { DarkModeHelper } from '../contract/dark-mode';
import { dataEventToSignal } from '../contract/signals';
import { WindowTitleService } from '../contract/window-title';

/** Keeps the page in the colours, the branding and the language that are wanted. */
export function followAppearance(): void {
  const choice = dataEventToSignal(inject(AppSettingsService).appDarkMode);
  const systemDark = mediaSignal('(prefers-color-scheme: dark)');
  const dark = computed(() => {
    if (EmbeddedInfo.forceDarkMode !== undefined) return EmbeddedInfo.forceDarkMode;
    return choice() === 'Dark' || (choice() !== 'Light' && systemDark());
  });
  effect(() => DarkModeHelper.updateDarkModeCss(dark() ? 'Dark' : 'Light'));

  const branding = dataEventToSignal(inject(CustomBrandingService).onCustomBranding, { initialValue: {} });
  const sanitizer = inject(DomSanitizer);
  const title = inject(WindowTitleService);
  const titleOf = WindowHelper.inWindow('Browser') ? 'browser' : 'electron';
  // The icon stands among the browser's tabs, so it follows the system's colours and not ours.
  effect(() => applyBranding(branding(), systemDark(), sanitizer));
  effect(() => {
    title.customAppName = branding().windowTitle?.[titleOf];
  });

  const texts = inject(TranslateService);
  const hasTexts = dataEventToSignal(texts.onInitDone);
  const language = dataEventToSignal(texts.onLanguageChange);
  // Screen readers pronounce by it, and long German words break by it.
  effect(() => {
    hasTexts();
    document.documentElement.lang = language() ?? texts.usedLanguage;
  });
}
