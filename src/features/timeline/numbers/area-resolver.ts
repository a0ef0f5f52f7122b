import { Injectable, inject } from '@angular/core';
import { type Language, TranslateService } from '#foundation/contract/texts';
import { LruCache } from '#foundation/lru-cache';

/** Where a number belongs. */
export interface AreaInfo {
  readonly country?: string;
  /** The smallest one first. */
  readonly areas?: readonly string[];
}

/** By the beginning of a number: the names of an area, or those of a country. */
export type AreaTable = Readonly<
  Record<string, readonly string[] | Readonly<Partial<Record<Language, string>>>>
>;

const mobile = 'Mobilfunk';

/** Nothing for internal numbers, and for those written as they are dialled within a country. */
export function findArea(table: AreaTable, number: string, language: Language): AreaInfo | undefined {
  if (!number.startsWith('+')) return undefined;
  const digits = number.replace('(0)', '').replaceAll(/[^\d+]/g, '');
  const areas: string[] = [];
  let country: string | undefined;
  for (let length = digits.length; length > 0; length--) {
    const found = table[digits.slice(0, length)];
    if (!found) continue;
    if (isAreas(found)) {
      areas.push(...found.map((area) => (area === mobile && language === 'en' ? 'Cellular network' : area)));
    } else country = found[language] ?? country;
  }
  if (!country && !areas.length) return undefined;
  return { country, areas: areas.length ? areas : undefined };
}

const isAreas = (value: AreaTable[string]): value is readonly string[] => Array.isArray(value);

const mostAnswers = 2000;
const lifetimeMsecs = 300_000;

@Injectable({ providedIn: 'root' })
export class AreaResolverService {
  private readonly texts = inject(TranslateService);
  private readonly answers = new LruCache<string, { readonly area?: AreaInfo }>(mostAnswers, lifetimeMsecs);
  private table?: Promise<AreaTable>;

  async resolveFromNumber(number: string): Promise<AreaInfo | undefined> {
    const known = this.answers.get(number);
    if (known) return known.area;
    if (!number.startsWith('+')) return undefined;
    this.table ??= this.load();
    const area = findArea(await this.table, number, this.texts.usedLanguage);
    this.answers.set(number, { area });
    return area;
  }

  private async load(): Promise<AreaTable> {
    try {
      return await (await fetch('assets/base/general/numbers/numberToArea.json')).json();
    } catch (error) {
      // The next number tries again.
      this.table = undefined;
      throw error;
    }
  }
}
