import { asChapterMark } from '../markdown/text';

/** A place in the handbook that a link leads to. */
export interface DocuPlace {
  readonly file: string;
  readonly chapter?: string;
}

/** Topics link to each other by file, as in `[Räume](rooms.de.md#mitglieder)`. */
export const isDocuUrl = (url: string) => !/^\w+:/.test(url) && /\.md(#|$)/.test(url);

export function parseDocuUrl(url: string): DocuPlace | undefined {
  const [path = '', chapter] = url.split('#');
  if (!path) return undefined;
  const name = path
    .replace(/\.(en|de)\.md/, '')
    .replace(/\.md$/, '')
    .replace(/^.*\//, '');
  const file = path.indexOf('/dev/') > 0 ? `dev/${name}` : name;
  return { file, chapter: chapter ? asChapterMark(decodeURIComponent(chapter)) : undefined };
}
