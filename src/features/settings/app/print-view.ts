import { openPage } from '#ui/frame/shared/web-page';

/** Typed into the search, it opens all settings for printing: support asks for them by telephone. */
export const printWord = 'glimvax';

export const openPrintView = (baseUrl: string | undefined): void =>
  openPage({ app: 'UnifiedSettingsApp', print: 'true' }, baseUrl);
