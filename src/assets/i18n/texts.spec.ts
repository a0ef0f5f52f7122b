import { globSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { loadTexts } from '#foundation/i18n/load-texts';
import { sessionTexts, startTexts } from './texts';

const folder = import.meta.dirname;
const subjects = globSync('*.json', { cwd: join(folder, 'de') }).map((file) => basename(file, '.json'));

const readFile = (path: string) => readFileSync(path, 'utf8');
const read = (language: string, subject: string): Record<string, string> =>
  JSON.parse(readFile(join(folder, language, `${subject}.json`)));

const placeholders = (text: string) => (text.match(/\{\{.*?\}\}/g) ?? []).sort();

describe.each(subjects)('the texts of %s', (subject) => {
  it('say the same in German and English', () => {
    const shape = (language: string) =>
      Object.fromEntries(
        Object.entries(read(language, subject)).map(([key, text]) => [key, text && placeholders(text)]),
      );
    expect(shape('en')).toEqual(shape('de'));
  });

  it('fill each placeholder once', () => {
    for (const [key, text] of Object.entries(read('de', subject))) {
      const found = placeholders(text).filter((placeholder) => placeholder !== '{{product}}');
      expect({ [key]: found }).toEqual({ [key]: [...found.keys()].map((i) => `{{${i}}}`) });
    }
  });
});

it.each(['de', 'en'] as const)(
  'loads every text of the language %s, each from one file',
  async (language) => {
    const sources = [...startTexts[language], ...sessionTexts[language]];
    const texts = await Promise.all(sources.map((source) => loadTexts(source)));
    const loaded = texts.flatMap((map) => [...map.keys()]);
    expect(loaded.sort()).toEqual(subjects.flatMap((subject) => Object.keys(read(language, subject))).sort());
    expect(loaded.filter((key, i) => loaded.indexOf(key) !== i)).toEqual([]);
  },
);

describe('the keys that the code names', () => {
  const keys = subjects.flatMap((subject) => Object.keys(read('de', subject)));
  const files = globSync('src/**/*.{ts,html}')
    .filter((file) => !file.endsWith('.spec.ts'))
    .map((file) => [file, readFile(file).replaceAll(/^\s*(\/?\*|\/\/).*/gm, '')] as const);
  const uses = (use: RegExp) =>
    files.flatMap(([file, code]) =>
      [...code.matchAll(use)].map((match) => ({ file, key: match.slice(1).find(Boolean) ?? '' })),
    );

  it('all have a text', () => {
    const known = new Set(keys);
    const use =
      /'(\w[\w.]*)'\s*\|\s*translate\b|getTranslation\(\s*'([\w.]+)'|\b\w+Key: '([\w]+\.[\w.]+)'|\slabel="(\w+\.[\w.]+)"|setTitle\('(\w+\.[\w.]+)'|request\.run\(.*, '([\w-]+\.[\w.-]+)'/g;
    expect(uses(use).filter(({ key }) => !known.has(key))).toEqual([]);
    const sections = uses(/\bid: '(\w+)',\s*storageLocation:/g);
    expect(sections.filter(({ key }) => !known.has(`settings.section.${key}`))).toEqual([]);
    expect(sections).not.toEqual([]);
  });

  it('have texts, too, where it composes them', () => {
    const use = /(?:getTranslation\(\s*|\b\w+Key: )`([\w.-]+)\$\{|Enum(?:Not)?Null\([^()]+, '([\w.]+)'/g;
    expect(uses(use).filter(({ key }) => !keys.some((known) => known.startsWith(key)))).toEqual([]);
  });
});
