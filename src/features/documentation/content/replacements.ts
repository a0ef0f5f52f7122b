import { getLogger } from '#foundation/contract/logging';
import type { Language, Scope } from '#foundation/contract/texts';
import { TranslationScope } from '#foundation/contract/texts';

const log = getLogger('Documentation');

/** A word of the handbook that differs by edition or by the program that shows it. */
export interface DocuReplacement {
  readonly orig?: string;
  readonly repl?: string;
  /** Only there; everywhere, unless given. */
  readonly scope?: string;
}

export type Replacement = Required<Pick<DocuReplacement, 'orig' | 'repl'>>;

export interface ReplacementContext {
  readonly scope: Scope;
  readonly production: boolean;
  readonly language: Language;
  /** Tells writers of words that are replaced twice. */
  readonly publish?: (conflict: { readonly contradicting: boolean; readonly text: string }) => void;
}

/** In the order of use: longer words first, so that none is torn apart by a shorter one inside it. */
export function parseReplacements(
  replacements: readonly (DocuReplacement | null)[] | undefined,
  context: ReplacementContext,
): readonly Replacement[] {
  if (!replacements?.length) {
    log.w('No replacements loaded')();
    return [];
  }
  const earlier = new Map<string, string>();
  const groups = new Map<string, Replacement[]>();
  for (const replacement of replacements) {
    const usable = replacement && checkReplacement(replacement, context);
    if (!usable) continue;
    const { orig, repl } = usable;
    const before = earlier.get(orig);
    if (before !== undefined) context.publish?.(describeConflict(orig, before !== repl, context.language));
    earlier.set(orig, repl);
    const key = /\$\w+/.exec(orig)?.[0] ?? '';
    groups.set(key, [...(groups.get(key) ?? []), usable]);
  }
  return [...groups]
    .sort(([a], [b]) => b.length - a.length)
    .flatMap(([, group]) => group.sort((a, b) => b.orig.length - a.orig.length));
}

function checkReplacement(
  replacement: DocuReplacement,
  context: ReplacementContext,
): Replacement | undefined {
  const { orig, repl, scope } = replacement;
  const complain = (text: string) => {
    if (!context.production) log.e(`${text}: ${JSON.stringify(replacement)}`)();
  };
  if (scope?.trim()) {
    if (!TranslationScope.translationScopes.has(scope as Scope)) complain('Invalid scope of replacement');
    else if (scope !== context.scope) return undefined;
  }
  if (!orig?.trim()) complain('Missing original value for replacement');
  else if (!repl?.trim()) complain('Missing replacement value for replacement');
  else return { orig, repl };
  return undefined;
}

function describeConflict(orig: string, contradicting: boolean, language: Language) {
  const german = contradicting ? 'Widersprechende Ersetzung' : 'Doppelte Ersetzung';
  const english = contradicting ? 'Contradicting replacement' : 'Duplicate replacement';
  return { contradicting, text: `${orig}: ${language === 'de' ? german : english}` };
}

export function replaceAliases(text: string, replacements: readonly Replacement[]): string {
  return replacements.reduce((changed, { orig, repl }) => changed.replaceAll(orig, () => repl), text);
}
