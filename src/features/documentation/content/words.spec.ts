import { expect, it, vi } from 'vitest';
import type { GlossaryItem } from '../contract/documentation-service';
import { markMatches } from '../markdown/text';
import { highlightGlossaryTerms } from './glossary';
import { parseReplacements, replaceAliases } from './replacements';

const context = { scope: 'web', production: true, language: 'en' } as const;

it('replaces longer words first, and only those of this program', () => {
  const replacements = parseReplacements(
    [
      { orig: 'phone', repl: 'device' },
      { orig: '$app', repl: 'Linnet' },
      { orig: '$appMenu', repl: 'main menu', scope: 'web' },
      { orig: '$appMenu', repl: 'tray', scope: 'desktop' },
      { orig: 'the $app', repl: 'our Linnet' },
      { orig: '$broken' },
    ],
    context,
  );
  expect(replaceAliases('Open $appMenu of the $app on $app or the phone', replacements)).toBe(
    'Open main menu of our Linnet on Linnet or the device',
  );
});

it('tells writers what is replaced twice', () => {
  const publish = vi.fn();
  const same = { orig: '$app', repl: 'Linnet' };
  parseReplacements([same, same, { ...same, repl: 'Lark' }], { ...context, publish });
  expect(publish.mock.calls).toEqual([
    [{ contradicting: false, text: '$app: Duplicate replacement' }],
    [{ contradicting: true, text: '$app: Contradicting replacement' }],
  ]);
});

const glossary: readonly GlossaryItem[] = [
  { identifier: 1, term: 'call waiting', description: "A second call's knock" },
  { identifier: 2, term: 'call', description: 'Talk' },
];
const marked = (text: string, description: string) =>
  `<span class='highlighted-glossary-term' docu-tooltip='${description}'>${text}</span>`;

it.each([
  ['Call waiting', marked('Call waiting', 'A second call&#39;s knock')],
  ['Many calls', `Many ${marked('call', 'Talk')}s`],
  ['recall (call) us', 'recall (call) us'],
])('explains the words of "%s"', (text, expected) => {
  expect(highlightGlossaryTerms(text, glossary)).toBe(expected);
});

it('marks a search term in titles, and leaves their tags alone', () => {
  const title = '<b class="bold">Bold &amp; B+</b>';
  expect(markMatches(title, ' b')).toBe('<b class="bold"><mark>B</mark>old &amp; <mark>B</mark>+</b>');
  expect(markMatches(title, 'b+')).toBe('<b class="bold">Bold &amp; <mark>B+</mark></b>');
  expect(markMatches(title, ' ')).toBe(title);
  expect(markMatches('Don’t', "don't")).toBe('<mark>Don’t</mark>');
});
