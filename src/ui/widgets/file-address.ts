import { isHarmlessFile } from '#foundation/format/file-kinds';

/** Of the parameters, each counts once; nothing hides behind them. */
export function withParameters(address: string, parameters: Readonly<Record<string, string>>): string {
  const url = URL.parse(address, globalThis.location?.href);
  if (!url || /^(blob|data):$/.test(url.protocol)) return address;
  for (const [name, value] of Object.entries(parameters)) url.searchParams.set(name, value);
  url.hash = '';
  return url.href;
}

export const asDownload = (url: string): string => withParameters(url, { download: 'true' });

/**
 * Where a click on a file of our server leads. Whatever could run something is fetched, never opened in place: there it
 * would act with all rights of its reader.
 */
export const fileAddress = (url: string, mimeType: string | undefined): string =>
  isHarmlessFile(mimeType) ? url : asDownload(url);
