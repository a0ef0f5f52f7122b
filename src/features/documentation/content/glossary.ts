import type { GlossaryItem } from '../contract/documentation-service';
import { escapeRegex } from '../markdown/text';

interface Segment {
  readonly text: string;
  /** Where it begins in the whole text. */
  readonly start: number;
  /** Set where the text is marked already. */
  readonly item?: GlossaryItem;
}

/** Marks the words that the glossary explains; what an earlier term has marked stays as it is. */
export function highlightGlossaryTerms(text: string, glossary: readonly GlossaryItem[]): string {
  let segments: readonly Segment[] = [{ text, start: 0 }];
  for (const item of glossary) {
    if (!item.term) continue;
    segments = segments.flatMap((segment) => (segment.item ? segment : markTerm(segment, item)));
  }
  const marked = segments
    .map(({ text, item }) => {
      if (!item) return text;
      const { description } = glossary.find(({ identifier }) => identifier === item.identifier) ?? item;
      return `<span class='highlighted-glossary-term' docu-tooltip='${asAttribute(description)}'>${text}</span>`;
    })
    .join('');
  return glossary.reduce((all, { name, term }) => (name ? all.replaceAll(name, () => term) : all), marked);
}

/** Only at the beginning of a word; its end may differ, as words do in a sentence. */
function markTerm({ text, start }: Segment, item: GlossaryItem): readonly Segment[] {
  const occurrence = new RegExp(`${start ? '(?<=\\s)' : '(?<=^|\\s)'}${escapeRegex(item.term)}`, 'gi');
  const segments: Segment[] = [];
  let end = 0;
  for (const { index, 0: found } of text.matchAll(occurrence)) {
    segments.push({ text: text.slice(end, index), start: start + end });
    segments.push({ text: found, start: start + index, item });
    end = index + found.length;
  }
  return [...segments, { text: text.slice(end), start: start + end }].filter((segment) => segment.text);
}

const asAttribute = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll("'", '&#39;').replaceAll('<', '&lt;');
