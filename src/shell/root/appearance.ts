import { computed, effect, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { applyBranding } from '#features/login/branding/apply-branding';
import { CustomBrandingService } from '#features/login/branding/branding-service';
import { EmbeddedInfo } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { DarkModeHelper } from '#ui/frame/contract/dark-mode';
import { UsedLanguage } from '#ui/frame/contract/language';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { mediaSignal } from '#ui/widgets/media';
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
  const language = inject(UsedLanguage);
  // Screen readers pronounce by it, and long German words break by it.
  effect(() => {
    hasTexts();
    document.documentElement.lang = language() ?? texts.usedLanguage;
  });
}
