import { InjectionToken, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { dataEventToSignal } from './signals';

/** The language that texts are shown in. One signal for all of them, as a page can have thousands. */
export const UsedLanguage = new InjectionToken('UsedLanguage', {
  providedIn: 'root',
  factory: () => dataEventToSignal(inject(TranslateService).onLanguageChange),
});
