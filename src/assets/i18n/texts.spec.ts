import { globSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { sessionTexts, startTexts } from './texts';

const folder = import.meta.dirname;
const subjects = globSync('*.json', { cwd: join(folder, 'de') }).map((file) => basename(file, '.json'));

const read = (language: string, subject: string): Record<string, string> =>
  JSON.parse(readFileSync(join(folder, language, `${subject}.json`), 'utf8'));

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
    const sources = [...startTexts[language], ...sessionTexts[language]] as (() => Promise<object>)[];
    const loaded = (await Promise.all(sources.map((source) => source()))).flatMap(Object.keys);
    expect(loaded.sort()).toEqual(subjects.flatMap((subject) => Object.keys(read(language, subject))).sort());
    expect(loaded.filter((key, i) => loaded.indexOf(key) !== i)).toEqual([]);
  },
);

it('has a text for every key that the code names', () => {
  const known = new Set(subjects.flatMap((subject) => Object.keys(read('de', subject))));
  const use = /'(\w[\w.]*)'\s*\|\s*translate\b|getTranslation\(\s*'([\w.]+)'|\b\w+Key: '([\w]+\.[\w.]+)'/g;
  const files = globSync('src/**/*.{ts,html}').filter((file) => !file.endsWith('.spec.ts'));
  const missing = files.flatMap((file) =>
    [
      ...readFileSync(file, 'utf8')
        .replaceAll(/^\s*(\/?\*|\/\/).*/gm, '')
        .matchAll(use),
    ]
      .map((match) => match[1] ?? match[2] ?? match[3] ?? '')
      .filter((key) => !known.has(key))
      .map((key) => `${file}: ${key}`),
  );
  expect(missing).toEqual([]);
});
