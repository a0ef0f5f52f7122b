import type { Provider } from '@angular/core';
import { texts as sessionTexts } from '#assets/i18n/en/session';
import { texts as startTexts } from '#assets/i18n/en/start';
import { DataEventDispatcher } from '#foundation/contract/events';
import { type Language, TranslateService } from '#foundation/contract/texts';

const known: Readonly<Record<string, string>> = { ...startTexts, ...sessionTexts };

const textFor = (key: string, args: unknown = []) =>
  [args].flat(3).reduce<string>((text, value, i) => text.replace(`{{${i}}}`, `${value}`), known[key] ?? key);

/** The English texts, so that tests find things by the words that people read. */
export const englishTexts: Provider = {
  provide: TranslateService,
  useValue: {
    usedLanguage: 'en',
    getUsedLocale: () => 'en-GB',
    onLanguageChange: new DataEventDispatcher<Language>('en'),
    getTranslation: textFor,
    getTranslationIfExists: textFor,
  },
};
