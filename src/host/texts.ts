import type { IDataEvent } from '#foundation/contract/events';
import type { Language } from '#foundation/contract/texts';
import type { WindowType } from '#foundation/contract/windows';
import { de } from './texts/de';
import { en } from './texts/en';

/** Makes other languages have the same keys. */
type Shape<T> = {
  readonly [Key in keyof T]: T[Key] extends string
    ? string
    : T[Key] extends readonly string[]
      ? readonly string[]
      : Shape<T[Key]>;
};
export type HostTexts = Shape<typeof de>;

/** The path to a text, such as "menu.main.quit". */
export type TextKey<T = HostTexts> = {
  [Key in keyof T & string]: T[Key] extends string
    ? Key
    : T[Key] extends readonly string[]
      ? never
      : `${Key}.${TextKey<T[Key]>}`;
}[keyof T & string];

const languages: Readonly<Record<Language, HostTexts>> = { de, en };

const windowTitles: Partial<Record<WindowType, TextKey>> = {
  Call: 'menu.window.callWindow',
  Presence: 'menu.window.presenceWindow',
  CcDashboard: 'menu.window.ccDashboardWindow',
  ErrorReport: 'menu.window.errorReportWindow',
};

/** The host's own texts, in the language of its windows. */
export class TranslationImpl {
  constructor(
    readonly onLanguageChange: IDataEvent<Language>,
    private readonly appName: string,
  ) {}

  get keys(): HostTexts {
    return languages[this.onLanguageChange.value ?? 'en'];
  }

  /** Values fill the placeholders by their number; without any, the first placeholder goes. */
  getText(key: TextKey, ...values: readonly unknown[]): string {
    const parts = key.split('.');
    const text = parts.reduce<unknown>((texts, part) => (texts as HostTexts)[part as 'menu'], this.keys);
    if (!values.length) return (text as string).replace(/\{.*?\}/, '');
    return values.reduce<string>(
      // A function, as a text may hold what `replace` would take for a reference.
      (filled, value, index) => filled.replace(`{${index}}`, () => String(value)),
      text as string,
    );
  }

  /** What stands over a window until its page has a title of its own. */
  getWindowTitle(type: WindowType): string {
    const key = windowTitles[type];
    return key ? this.getText(key) : this.appName;
  }
}
