import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Language } from '../contract/texts';
import { PageStorageService } from '../storage/property-store';
import { FakePage, FakeStorage } from '../storage/testing';
import type { DurationOptions } from './durations';
import { getLocaleFormat, getLocaleSeparator, inUsedLanguage } from './locale';
import { scopeOf } from './scope';
import { LoadedTranslateService, languageOfSystem, type TranslateOptions } from './translate-service';

let local: FakeStorage;
beforeEach(() => {
  local = new FakeStorage();
});

function start(options: Partial<TranslateOptions> = {}, page = new FakePage(undefined, local)) {
  const files = {
    de: [{ hello: 'Hallo {{0}}' }],
    en: [{ hello: 'Hello {{0}}' }],
  };
  const storage = new PageStorageService(true, page);
  return new LoadedTranslateService({ files, defaultLanguage: 'en', storage, ...options });
}

async function ready(options?: Partial<TranslateOptions>, page?: FakePage) {
  const service = start(options, page);
  await service.onInitDone.awaitValue(true);
  return service;
}

describe('texts', () => {
  it('come from the first source that has the key, and whole sources at once', async () => {
    const slow = Promise.withResolvers<string>();
    const service = start({
      files: {
        de: [],
        en: [
          () => slow.promise,
          { a: 'second', b: 'second', c: 5 as never },
          () => Promise.reject('lost'),
          '{',
        ],
      },
    });
    await Promise.resolve();
    expect([service.getTranslation('b'), service.onInitDone.value]).toEqual(['', false]);
    slow.resolve('{"a": "first"}');
    await service.onInitDone.awaitValue(true);
    expect(['a', 'b', 'c'].map((key) => service.getTranslation(key))).toEqual(['first', 'second', 'c']);
  });

  it.each<[string, unknown, string]>([
    ['plain', undefined, 'Hi {{0}}'],
    ['plain', 'Anna', 'Hi Anna'],
    ['plain', '$& {{0}}', 'Hi $& {{0}}'],
    ['many', [1, [2, [3]]], '1 2 3 {{0}}'],
    ['many', [undefined, '{{2}}', 'x'], ' {{2}} x {{0}}'],
    ['scoped', [], 'web'],
    ['missing', 'x', 'missing'],
    ['files', [['Anna'], 1], '1 file of Anna'],
    ['files', ['Anna', 0], '0 files of Anna'],
    ['files', ['1', 21], '21 files of 1'],
    ['files', ['2000', 12_000], '12,000 files of 2000'],
  ])('for %s with %j: %s', async (key, args, expected) => {
    const texts = {
      plain: 'Hi {{0}}',
      many: '{{0}} {{1}} {{2}} {{0}}',
      scoped: 'any',
      'scoped.web': 'web',
      files: '{{1}} files of {{0}}',
      'files.one': '{{1}} file of {{0}}',
    };
    const service = await ready({ files: { de: [], en: [texts] }, suffixes: ['.web'] });
    expect(service.getTranslation(key, args)).toBe(expected);
  });

  it('can be added later, for the language that is then in use', async () => {
    const service = await ready({ replacements: new Map([['{{product}}', 'Linnet']]) });
    const added = service.addTexts({
      de: [{ more: 'Mehr von {{product}}' }],
      en: [{ more: 'More of {{product}}', hello: 'ignored' }],
    });
    const switched = service.switchLanguage('de');
    await Promise.all([added, switched]);
    expect([service.getTranslation('more'), service.getTranslation('hello', 'X')]).toEqual([
      'Mehr von Linnet',
      'Hallo X',
    ]);
  });

  it('that could not be loaded are missed, and asked for again', async () => {
    const service = await ready();
    const load = vi.fn(async () => ({ more: 'More' })).mockRejectedValueOnce(new Error('offline'));
    const files = { de: [], en: [load] };
    await expect(service.addTexts(files)).rejects.toThrow();
    await service.addTexts(files);
    expect(service.getTranslation('more')).toBe('More');
  });

  it('can be replaced by others for a while', async () => {
    const service = await ready();
    await service.overrideTexts({ de: [], en: [{ hello: 'Ahoy {{0}}' }] });
    expect(service.getTranslation('hello', 'X')).toBe('Ahoy X');
    await service.overrideTexts({ de: [], en: [] });
    expect(service.getTranslation('hello', 'X')).toBe('Hello X');
  });

  it('that are missing are reported once, while developing', async () => {
    const service = await ready({ dev: true });
    const missing: string[] = [];
    service.onMissingTranslationKey.on((key) => missing.push(key));
    service.addToTranslationKeyWhitelist('known');
    service.getTranslationIfExists('optional');
    for (const key of ['known', 'a.b', 'a.b', 'hello']) service.getTranslation(key);
    expect(missing).toEqual(['a.b']);
  });
});

describe('the language', () => {
  it.each([
    ['', 'en'],
    ['de', 'de'],
    ['toString', 'en'],
  ])('stored as "%s" is %s', async (stored, expected) => {
    local.setItem('language', stored);
    const service = await ready();
    expect([service.usedLanguage, local.getItem('language')]).toEqual([expected, expected]);
  });

  it('is switched when nobody objects, and only the last wish counts', async () => {
    const service = await ready();
    const seen: Language[] = [];
    service.onLanguageChange.on((language) => seen.push(language));
    service.languageSwitchConfirmation = async () => false;
    expect(await service.switchLanguage('de')).toBe(false);
    service.languageSwitchConfirmation = () => Promise.reject(new Error('window closed'));
    expect(await service.switchLanguage('de')).toBe(false);

    const answer = Promise.withResolvers<boolean>();
    const confirm = vi.fn(() => answer.promise);
    service.languageSwitchConfirmation = confirm;
    const asked = [service.switchLanguage('de'), service.switchLanguage('de'), service.switchLanguage('en')];
    answer.resolve(true);
    expect(await Promise.all(asked)).toEqual([false, false, true]);
    expect([service.usedLanguage, seen]).toEqual(['en', []]);
    expect(await service.switchLanguage('de')).toBe(true);
    expect([service.getTranslation('hello', 'X'), seen]).toEqual(['Hallo X', ['de']]);
  });

  it.each([
    [true, 'de'],
    [false, 'en'],
  ])('follows other windows only where told to: %j', async (switchAfterInit, expected) => {
    const page = new FakePage(undefined, local);
    const service = await ready({ switchAfterInit }, page);
    page.hear('language', 'de');
    await new Promise(setImmediate);
    expect(service.usedLanguage).toBe(expected);
  });

  it.each([
    ['de-AT', 'de'],
    ['deu_CH', 'de'],
    ['fr', 'en'],
    ['den', 'en'],
    [undefined, 'en'],
  ])('of the system %s is %s', (tag, expected) => {
    expect(languageOfSystem(tag)).toBe(expected);
  });

  it('decides how numbers and dates look', async () => {
    const service = await ready();
    const look = () => [getLocaleSeparator(), getLocaleFormat().date.formatLong, service.getUsedLocale()];
    expect(look()).toEqual(['.', 'DD/MM/YYYY', 'en-GB']);
    await service.switchLanguage('de');
    expect(look()).toEqual([',', 'DD.MM.YYYY', 'de-DE']);
  });

  it.each<[Record<string, string>, string | undefined]>([
    [{ en: 'Sales', de: 'Vertrieb' }, 'Vertrieb'],
    [{ de: '', en: 'Sales' }, 'Sales'],
    [{}, undefined],
  ])('decides which of the texts %j is shown', async (texts, expected) => {
    await ready({ defaultLanguage: 'de' });
    expect(inUsedLanguage(new Map(Object.entries(texts)))).toBe(expected);
  });
});

const all = { days: true, hours: true, minutes: true, seconds: true };
it.each<[number, DurationOptions, string | undefined]>([
  [90_061_000, all, '1 Tag 1 Stunde 1 Minute 1 Sekunde'],
  [5_400_000, { minutes: true }, '90 Minuten'],
  [0, { minutes: true }, ''],
  [0, { minutes: true, displayZeroValues: true }, '0 Minuten'],
  [7_260_000, { ...all, lowNumberNames: true }, 'zwei Stunden 1 Minute'],
  [7_260_000, { ...all, largestValueOnly: true }, '2 Stunden'],
  [Number.NaN, all, undefined],
])('%i ms with %j lasts "%s"', async (msecs, options, expected) => {
  const service = await ready({ defaultLanguage: 'de' });
  expect(service.getDurationLocaleString(msecs, options)).toBe(expected);
});

it.each([
  ['nativeIos', 'nativeIos'],
  ['android', 'nativeAndroid'],
  ['other', 'web'],
  [undefined, 'web'],
])('shows the texts for the shell %s: %s', (asked, expected) => {
  expect(scopeOf(asked, 'web')).toBe(expected);
});
