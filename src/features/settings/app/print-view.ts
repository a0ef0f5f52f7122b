import { DesktopShellFlags } from '#foundation/platform/shell';
import { webPageUrl } from '#ui/frame/shared/web-page';

/** Typed into the search, it opens all settings for printing: support asks for them by telephone. */
export const printWord = 'glimvax';

export function openPrintView(baseUrl = ''): void {
  // The pages of the desktop application work in its own windows only.
  const page = new URL(
    DesktopShellFlags.desktopHost ? webPageUrl(baseUrl) : location.pathname,
    location.origin,
  );
  page.search = String(new URLSearchParams({ app: 'UnifiedSettingsApp', print: 'true' }));
  open(page, '_blank', 'noopener');
}
