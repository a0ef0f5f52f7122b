import type { Nodes } from 'mdast';

/** Finds a text as it is, whichever apostrophe somebody's keyboard has, and with "ue" for "ü". */
export const escapeRegex = (text: string) =>
  text
    .replaceAll(/[.*+\-?^${}()|[\]\\]/g, '\\$&')
    .replaceAll(/['’]/g, "['’]")
    .replaceAll(/ä|ae/gi, '(?:ä|ae)')
    .replaceAll(/ö|oe/gi, '(?:ö|oe)')
    .replaceAll(/ü|ue/gi, '(?:ü|ue)');

/** Puts marks around a term wherever it stands in the text of HTML, never inside its tags. */
export function markMatches(html: string, term: string): string {
  const wanted = term.trim();
  if (!wanted) return html;
  const tagOrMatch = new RegExp(`<[^>]*>|&[#\\w]+;|(${escapeRegex(wanted)})`, 'gi');
  return html.replaceAll(tagOrMatch, (found, match) => (match ? `<mark>${match}</mark>` : found));
}

/** All that stands in a node as plain text, the names of keys as well; code and HTML don't count. */
export function textOf(node: Nodes): string {
  if (node.type === 'text') return node.value;
  if (node.type === 'custom-element' && node.data.name === 'key') return `${node.data.parameters.label}`;
  return 'children' in node ? node.children.map(textOf).join('') : '';
}

/** The same for equal texts, and fit for an element's id and for links. */
export function asChapterMark(text: string): string {
  const words =
    text
      .normalize('NFC')
      .toLowerCase()
      .match(/[\p{L}\p{N}]+/gu) ?? [];
  return words.join('-');
}
