import type { Nodes } from 'mdast';

/** Finds a text as it is, whichever apostrophe somebody's keyboard has. */
export const escapeRegex = (text: string) =>
  text.replaceAll(/[.*+\-?^${}()|[\]\\]/g, '\\$&').replaceAll(/['’]/g, "['’]");

/** Puts marks around a term wherever it stands in the text of HTML, never inside its tags. */
export function markMatches(html: string, term: string): string {
  const wanted = term.trim();
  if (!wanted) return html;
  const tagOrMatch = new RegExp(`<[^>]*>|&[#\\w]+;|(${escapeRegex(wanted)})`, 'gi');
  return html.replaceAll(tagOrMatch, (found, match) => (match ? `<mark>${match}</mark>` : found));
}

/** All that stands in a node as plain text; code and HTML don't count. */
export function textOf(node: Nodes): string {
  if (!('children' in node)) return '';
  return node.children.map((child) => (child.type === 'text' ? child.value : textOf(child))).join('');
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
