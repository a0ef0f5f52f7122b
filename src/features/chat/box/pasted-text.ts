import type { UploadSource } from '#ui/frame/contract/upload';

/** Longer than this, a pasted text is sent as a file. */
export const maxPastedLength = 4000;

/** Takes away the indentation that all lines share; the first one is often copied without its own. */
export function removeTextBaseIndent(text: string): string {
  const [first = '', ...others] = text.split('\n');
  const filled = others.filter((line) => line.trim());
  const character = filled[0]?.[0];
  if (character !== ' ' && character !== '\t') return text;
  const indentOf = (line: string) =>
    line.length - line.replace(character === ' ' ? /^ +/ : /^\t+/, '').length;
  const indent = Math.min(...filled.map(indentOf));
  if (!indent) return text;
  const own = Math.min(indent, indentOf(first));
  return [first.slice(own), ...others.map((line) => (line.trim() ? line.slice(indent) : line))].join('\n');
}

/** `file.txt` for the first text that becomes a file, then `file_1.txt` and so on. */
export function nameForPastedText(others: readonly string[]): string {
  const count = others.filter((name) => /file(_\d+)?\.txt/.test(name)).length;
  return count ? `file_${count}.txt` : 'file.txt';
}

export const asFile = (text: string, others: readonly { readonly name: string }[]): UploadSource => ({
  blob: new Blob([text], { type: 'text/plain' }),
  name: nameForPastedText(others.map(({ name }) => name)),
  mimeType: 'text/plain',
});
