/** What may stand behind such a name, quoted or not, also inside of JSON that was quoted once more. */
const value = String.raw`(?:\\"[^]*?\\"|"(?:[^"\\]|\\.)*"|'[^']*'|(?:bearer |basic )?[^\s"',;&})\]]+)`;
const names = 'pass(?:word|wort|wd)|pwd|token|secret|credentials?|signature|api_?key';
const separator = String.raw`\\?["']?\s{0,3}[:=]\s{0,3}`;

const rules: readonly (readonly [RegExp, string])[] = [
  [new RegExp(String.raw`((?:cookie|authorization)${separator})[^\r\n]+`, 'gi'), '$1…'],
  [new RegExp(String.raw`((?:${names})\w{0,20}${separator})${value}`, 'gi'), '$1…'],
  // A login in front of an address.
  [/(:\/\/)[^/\s@]{1,200}@/g, '$1…@'],
];

/** For every line that may leave this computer: libraries and failed requests write what we never would. */
export function withoutSecrets(line: string): string {
  return rules.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), line);
}
