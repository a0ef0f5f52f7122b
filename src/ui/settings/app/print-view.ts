/** Typed into the search, it opens all settings for printing: support asks for them by telephone. */
export const printWord = 'glimvax';

export function openPrintView(): void {
  const page = new URL(location.pathname, location.origin);
  page.search = String(new URLSearchParams({ app: 'UnifiedSettingsApp', print: 'true' }));
  open(page, '_blank', 'noopener');
}
