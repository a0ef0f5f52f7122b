import type { StorageService } from '../contract/storage';
import type { Language, TranslateService } from '../contract/texts';
import { DataEventDispatcher } from '../events/data-event-dispatcher';
import { EventDispatcher } from '../events/event-dispatcher';
import { NumberFormatHelper } from '../format/numbers';
import { getLogger } from '../log/log-factory';
import { type DurationOptions, getDurationLocaleString } from './durations';
import { loadTexts, type TextSource } from './load-texts';
import { getUsedLocale, TranslateHelper } from './locale';

/** Where two sources have the same key, the first one counts. */
export type TranslationFiles = Readonly<Record<Language, readonly TextSource[]>>;

export interface TranslateOptions {
  /** What the first page needs; the rest follows with `addTexts`. */
  readonly files: TranslationFiles;
  readonly defaultLanguage: Language;
  readonly storage: StorageService;
  /** Put into every text in place of their patterns, such as the product's name. */
  readonly replacements?: ReadonlyMap<string, string>;
  /** Follows later changes of the stored language; the other windows are reloaded instead. */
  readonly switchAfterInit?: boolean;
  /** Variants of a key that are tried before the key itself, such as ".web". */
  readonly suffixes?: readonly string[];
  /** Reports each missing text once. */
  readonly dev?: boolean;
}

const log = getLogger('TranslateService');
const PROPERTY = 'language';

interface Switch {
  readonly language: Language;
  outcome: Promise<boolean>;
}

export class LoadedTranslateService implements TranslateService {
  readonly onLanguageChange = new DataEventDispatcher<Language>();
  readonly onInitDone = new DataEventDispatcher(false);
  readonly onMissingTranslationKey = new EventDispatcher<string>();
  languageSwitchConfirmation?: (language: Language) => Promise<boolean>;

  /** The first of them can be replaced. */
  private readonly files: TranslationFiles[];
  private readonly loaded = new Map<TextSource, ReturnType<typeof loadTexts>>();
  private readonly notReported = new Set<string>();
  private current: Language | undefined;
  private texts: ReadonlyMap<string, string> = new Map();
  private pending: Switch | undefined;

  constructor(private readonly options: TranslateOptions) {
    this.files = [{ de: [], en: [] }, options.files];
    TranslateHelper.globalLanguage = options.defaultLanguage;
    let initial = true;
    options.storage.addStorageProperty({ name: PROPERTY, storageType: 'Local' }, (_, value) => {
      if (!initial && !options.switchAfterInit) return;
      initial = false;
      log.i(`Got language update to ${value} from storage`)();
      void this.switchLanguage(value as Language);
    });
  }

  get usedLanguage(): Language {
    return this.current ?? this.options.defaultLanguage;
  }

  switchLanguage(asked: Language): Promise<boolean> {
    // What is stored may come from an older version, or from somebody's experiments.
    const language = Object.hasOwn(this.options.files, asked) ? asked : this.options.defaultLanguage;
    if (language === this.pending?.language) return this.pending.outcome;
    this.pending = undefined;
    if (language === this.current) return Promise.resolve(true);

    const pending: Switch = { language, outcome: Promise.resolve(false) };
    this.pending = pending;
    pending.outcome = this.change(pending).finally(() => {
      if (this.pending === pending) this.pending = undefined;
    });
    return pending.outcome;
  }

  /**
   * Resolves when the texts can be used, in the language that is used then, and fails when they could not be loaded.
   * Called once more, it asks for what is missing.
   */
  async addTexts(files: TranslationFiles): Promise<void> {
    if (!this.files.includes(files)) this.files.push(files);
    await this.refresh();
    if (!files[this.usedLanguage].every((source) => this.loaded.has(source))) {
      throw new Error('Texts could not be loaded');
    }
  }

  /** Texts that count before all others, such as a server's own words; they replace those set before. */
  overrideTexts(files: TranslationFiles): Promise<void> {
    this.files[0] = files;
    return this.refresh();
  }

  getTranslation(key: string, args?: unknown): string {
    const text = this.find(key, args);
    if (text === undefined && this.current && this.options.dev && !this.notReported.has(key)) {
      this.notReported.add(key);
      this.onMissingTranslationKey.trigger(key);
    }
    return this.fill(text ?? key, args);
  }

  getTranslationIfExists(key: string, args?: unknown): string {
    return this.fill(this.find(key, args) ?? key, args);
  }

  /** For what may be a key or a ready text. */
  addToTranslationKeyWhitelist(key: string): void {
    this.notReported.add(key);
  }

  getDurationLocaleString(msecs: number, options: DurationOptions = allUnits): string | undefined {
    return getDurationLocaleString(msecs, options);
  }

  getUsedLocale(): string {
    return getUsedLocale();
  }

  private async refresh(): Promise<void> {
    await this.pending?.outcome;
    const language = this.usedLanguage;
    const texts = await this.load(language);
    if (language === this.current) this.texts = texts;
  }

  private async change(pending: Switch): Promise<boolean> {
    const { language } = pending;
    const texts = await this.load(language);
    const first = !this.current;
    // Another language may have been asked for meanwhile.
    if (this.pending !== pending || !(first || (await this.isConfirmed(language)))) return false;
    if (this.pending !== pending) return false;

    this.current = language;
    this.texts = texts;
    TranslateHelper.globalLanguage = language;
    log.i(`Set language to ${language} with locale ${getUsedLocale()}`)();
    this.options.storage.setProperty(PROPERTY, language);
    if (first) this.onInitDone.trigger(true);
    else this.onLanguageChange.triggerIfChanged(language);
    return true;
  }

  private async isConfirmed(language: Language): Promise<boolean> {
    if (!this.languageSwitchConfirmation) return true;
    try {
      const confirmed = await this.languageSwitchConfirmation(language);
      log.i(`Confirmation to set language to ${language} was ${confirmed}`)();
      return confirmed;
    } catch (error) {
      log.reason('Language switch', error)();
      return false;
    }
  }

  /** Complete or not at all: half a language must never show. */
  private async load(language: Language): Promise<ReadonlyMap<string, string>> {
    const sources = this.files.flatMap((files) => files[language]);
    const texts = await Promise.all(sources.map((source) => this.loadOnce(source)));
    // Later entries win in a map, and the first source has to.
    return new Map(texts.reverse().flatMap((map) => [...map]));
  }

  /** A source that fails leaves its texts out, and is asked again the next time. */
  private loadOnce(source: TextSource): ReturnType<typeof loadTexts> {
    const loading =
      this.loaded.get(source) ??
      loadTexts(source, this.options.replacements).catch((error) => {
        log.e('Failed to load a translation file', error)();
        this.loaded.delete(source);
        return new Map();
      });
    this.loaded.set(source, loading);
    return loading;
  }

  private find(key: string, args?: unknown): string | undefined {
    if (this.texts.has(`${key}.one`) && this.isOne(args)) return this.texts.get(`${key}.one`);
    for (const suffix of this.options.suffixes ?? []) {
      const variant = this.texts.get(key + suffix);
      if (variant !== undefined) return variant;
    }
    return this.texts.get(key);
  }

  /** Decided by the first number among the arguments. */
  private isOne(args: unknown): boolean {
    const count = valuesOf(args).find((value) => typeof value === 'number');
    return count !== undefined && new Intl.PluralRules(this.usedLanguage).select(count) === 'one';
  }

  /** Fills each placeholder once, in one pass: an argument may look like a placeholder itself. */
  private fill(text: string, args: unknown): string {
    if (!this.current) return '';
    const values = valuesOf(args);
    const open = new Set(args === undefined ? [] : values.keys());
    return text.replace(/\{\{(\d+)\}\}/g, (placeholder, number) =>
      open.delete(Number(number)) ? written(values[Number(number)]) : placeholder,
    );
  }
}

/** Only amounts come as numbers; large ones are read by their separators. */
const written = (value: unknown): string =>
  typeof value === 'number' && value >= 1000 ? NumberFormatHelper.format(value) : String(value ?? '');

const valuesOf = (args: unknown): unknown[] => [args].flat(Number.POSITIVE_INFINITY);

const allUnits: DurationOptions = { days: true, hours: true, minutes: true, seconds: true };

/** German for German-speaking systems, English for all others. */
export function languageOfSystem(tag: string | undefined): Language {
  return /^(de|deu|ger)([-_]|$)/i.test(tag ?? '') ? 'de' : 'en';
}
