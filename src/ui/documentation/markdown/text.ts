import type { Nodes } from 'mdast';

export const escapeRegex = (text: string) => text.replaceAll(/[.*+\-?^${}()|[\]\\]/g, '\\$&');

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
