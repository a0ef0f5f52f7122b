import { InjectionToken, inject, signal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { dataEventToSignal } from './signals';

/** The language that texts are shown in. One signal for all of them, as a page can have thousands. */
export const UsedLanguage = new InjectionToken('UsedLanguage', {
  providedIn: 'root',
  factory: () => dataEventToSignal(inject(TranslateService).onLanguageChange),
});

/** Counts how often texts gave way to others of the same language, such as a company's own words. */
export const exchangedTexts = signal(0);
