/** Picks the words for somebody who reads German, as most do here, or English. */
export const wordsIn =
  (language = 'de') =>
  (de: string, en: string): string =>
    language === 'en' ? en : de;
