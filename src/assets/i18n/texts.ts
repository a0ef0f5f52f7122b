import type { TranslationFiles } from '#foundation/contract/texts';
import { texts as de } from './de/start';
import { texts as en } from './en/start';

// To add a text, write it under a new key into the file of its feature, in `de/` and in `en/`. Placeholders
// are {{0}}, {{1}} and so on, each used once, and {{product}} for the product's name; a key with ".desktop",
// ".web", ".nativeIos" or ".nativeAndroid" behind it holds the variant for that shell, one with ".one" that for
// a single thing, as in "1 call" beside "{{0}} calls".

/** All that the login page shows. They come with the program: without words it is of no use to anybody. */
export const startTexts: TranslationFiles = { de: [de], en: [en] };

/** The rest, loaded after the login. */
export const sessionTexts: TranslationFiles = {
  de: [async () => (await import('./de/session')).texts],
  en: [async () => (await import('./en/session')).texts],
};
