import { getLogger } from '../log/log-factory';

export type Texts = Readonly<Record<string, string>>;

/** Texts, their JSON, or a function that fetches them when their language is used. */
export type TextSource = Texts | string | (() => Promise<Texts | string>);

const log = getLogger('TranslateService');

export async function loadTexts(
  source: TextSource,
  replacements: ReadonlyMap<string, string> = new Map(),
): Promise<ReadonlyMap<string, string>> {
  const content = typeof source === 'function' ? await source() : source;
  const parsed: object = typeof content === 'string' ? JSON.parse(content.trim() || '{}') : content;
  const texts = new Map<string, string>();
  for (const [key, text] of Object.entries(parsed)) {
    if (typeof text === 'string') texts.set(key, replaceIn(text, replacements));
    else log.w(`Invalid value in translation file: ${key}`, text)();
  }
  return texts;
}

function replaceIn(text: string, replacements: ReadonlyMap<string, string>): string {
  let result = text;
  for (const [pattern, replacement] of replacements) result = result.replace(pattern, () => replacement);
  return result;
}
