import { expect, it } from 'vitest';
import { type DocuIndexEntry, parseDocuIndex, type Reader } from './docu-index';

const reader: Reader = {
  language: 'en',
  production: true,
  dev: false,
  hasRights: (names) => names === 'AdminOwnMfaMethods',
  mayOpenDashboard: false,
  mayChat: false,
  device: {},
};

const shows = (entry: DocuIndexEntry, changes: Partial<Reader> = {}) => {
  const name = { de: 'Räume', en: 'Rooms' };
  const { entries, questions } = parseDocuIndex(
    { entries: [{ file: 'rooms', name, ...entry }] },
    { ...reader, ...changes },
  );
  return entries.length + questions.length > 0;
};

it.each<[string, DocuIndexEntry, boolean, Partial<Reader>?]>([
  ['a plain topic', {}, true],
  ['a topic without a name in the language', { name: { de: 'Räume' } }, false],
  ['a topic without a file', { file: '' }, false],
  ['questions without a file', { file: undefined, isFaq: true }, true],
  ['a topic for rights that the user has', { permissions: 'AdminOwnMfaMethods' }, true],
  ['a topic for rights that the user lacks', { permissions: 'Administrator' }, false],
  ['a topic that was taken back', { facelift: false }, false],
  ['a dashboard topic', { callCenterDashboardAccessAllowed: true }, false],
  [
    'a dashboard topic for those who have one',
    { customPermission: 'callCenterDashboardAccessAllowed' },
    true,
    { mayOpenDashboard: true },
  ],
  ['a topic about the chat', { customPermission: 'chat' }, false],
  ['a topic about the chat to those who have one', { customPermission: 'chat' }, true, { mayChat: true }],
  ['an unfinished topic', { dev: true }, false],
  ['an unfinished topic to its writers', { dev: true }, true, { dev: true }],
  ['a topic that is unfinished in the other language', { dev: { de: true } }, true],
  ['an iPad topic elsewhere', { file: 'ipad/ipad' }, false],
  ['an iPad topic on an iPad', { file: 'ipad/ipad' }, true, { device: { iPad: true } }],
  ['an iPad topic while developing', { iPadOnly: true }, true, { production: false }],
  ['a shell topic in a browser', { mobileNativeOnly: true }, false],
  [
    'a shell topic in the Android shell',
    { mobileNativeOnly: true },
    true,
    { device: { nativeAndroid: true } },
  ],
  ['a topic with a misspelt condition', { Permissions: 'Administrator' } as DocuIndexEntry, false],
])('shows %s or not', (_, entry, expected, changes) => {
  expect(shows(entry, changes)).toBe(expected);
});

it('keeps a heading for all topics until the next one, also when its first topic is left out', () => {
  const name = { de: 'T', en: 'T' };
  const heading = (en: string) => ({ de: '', en });
  const { entries } = parseDocuIndex(
    {
      headings: { a: heading('First'), c: heading('Second') },
      entries: [
        { file: 'a', name, permissions: 'Administrator' },
        { file: 'b', name },
        { file: 'c', name },
      ],
    },
    reader,
  );
  expect(entries.map((entry) => entry.heading)).toEqual(['First', 'Second']);
});

it('keeps the order, and questions apart', () => {
  const entry = (file: string, isFaq?: boolean) => ({ file, isFaq, name: { de: file, en: `${file}!` } });
  expect(parseDocuIndex({ entries: [entry('b'), entry('faq', true), entry('a')] }, reader)).toEqual({
    entries: [
      { file: 'b', name: 'b!' },
      { file: 'a', name: 'a!' },
    ],
    questions: [{ file: 'faq', name: 'faq!' }],
  });
});
