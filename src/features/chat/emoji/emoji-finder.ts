import type { CompactEmoji } from 'emojibase';
import type { Language } from '#foundation/contract/texts';

export interface FoundEmoji {
  readonly emoji: string;
  readonly label: string;
  /** With each colour of the skin, from light to dark. */
  readonly skins: readonly string[];
}

export interface EmojiGroup {
  readonly id: number;
  readonly label: string;
  /** Stands for the group. */
  readonly icon: string;
  readonly emojis: readonly FoundEmoji[];
}

interface Entry extends FoundEmoji {
  readonly group: number;
  readonly words: readonly string[];
}

/** The data mark every emoji as one; where that is clear anyway, everybody else leaves the mark out. */
const unmarked = (emoji: string) => emoji.replace(/(\p{Emoji_Presentation})\uFE0F/gu, '$1');

/** Younger than our own font, which shows parts or an empty box; many systems do the same. */
const tooNew = /\u200D[➡↔↕🧒🟩🟫💥🩰]|🐦\u200D🔥|🇨🇶|[🫩🫆🪾🫜🪉🪏🫟🫪🫯🫈🫍🛘🪊🪎]/u;

/** Parts of other emojis. */
const componentGroup = 2;

const files = {
  de: () =>
    Promise.all([import('emojibase-data/de/compact.json'), import('emojibase-data/de/messages.json')]),
  en: () =>
    Promise.all([import('emojibase-data/en/compact.json'), import('emojibase-data/en/messages.json')]),
};

/** Where our own font stands in for the system's, some browsers draw the parts of an emoji side by side. */
function drawnAsOne(): (emoji: string) => boolean {
  const standsIn = document.fonts?.check('1em Twemoji', '😀');
  const pen = standsIn ? document.createElement('canvas').getContext('2d') : null;
  if (!pen) return () => true;
  pen.font = `1em ${getComputedStyle(document.body).fontFamily}`;
  const { width } = pen.measureText('😀');
  return (emoji) => pen.measureText(emoji).width < 1.5 * width;
}

/** All emojis, by their names in one language. */
export class EmojiFinder {
  private static readonly loaded = new Map<Language, Promise<EmojiFinder>>();

  static load(language: Language): Promise<EmojiFinder> {
    const known = EmojiFinder.loaded.get(language);
    if (known) return known;
    const finder = files[language]().then(([{ default: emojis }, { default: messages }]) => {
      const names = messages.groups.map(
        ({ order, message: [first = '', ...rest] }) =>
          [order, first.toLocaleUpperCase() + rest.join('')] as const,
      );
      const isOne = drawnAsOne();
      const drawn = (emojis as CompactEmoji[]).filter(({ unicode }) => isOne(unicode));
      return new EmojiFinder(drawn, new Map(names));
    });
    EmojiFinder.loaded.set(language, finder);
    finder.catch(() => EmojiFinder.loaded.delete(language));
    return finder;
  }

  readonly groups: readonly EmojiGroup[];
  private readonly entries: readonly Entry[];

  constructor(emojis: readonly CompactEmoji[], groupNames: ReadonlyMap<number, string>) {
    this.entries = emojis
      .filter(
        ({ unicode, group }) => group !== undefined && group !== componentGroup && !tooNew.test(unicode),
      )
      .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
      .map(({ unicode, label, tags = [], skins = [], group = 0 }) => ({
        emoji: unmarked(unicode),
        label,
        skins: skins.slice(0, 5).map((skin) => unmarked(skin.unicode)),
        group,
        words: [label, ...tags].map((word) => word.toLowerCase()),
      }));
    this.groups = [...groupNames]
      .map(([id, label]) => {
        const members = this.entries.filter(({ group }) => group === id);
        return { id, label, icon: members[0]?.emoji ?? '', emojis: members };
      })
      .filter(({ emojis: members }) => members.length > 0);
  }

  /** The best come first: those that are called so, then those whose name begins so. */
  search(text: string, maxEntries: number): readonly FoundEmoji[] {
    const wanted = text.trim().toLowerCase();
    if (!wanted) return [];
    const rank = ({ words }: Entry) => {
      if (words.includes(wanted)) return 0;
      if (words[0]?.startsWith(wanted)) return 1;
      if (words.some((word) => word.startsWith(wanted))) return 2;
      return words.some((word) => word.includes(wanted)) ? 3 : undefined;
    };
    return this.entries
      .flatMap((entry) => ({ entry, rank: rank(entry) }))
      .filter((found): found is { entry: Entry; rank: number } => found.rank !== undefined)
      .sort((a, b) => a.rank - b.rank)
      .slice(0, maxEntries)
      .map(({ entry }) => entry);
  }

  labelOf(emoji: string): string {
    return this.entries.find((entry) => entry.emoji === emoji || entry.skins.includes(emoji))?.label ?? emoji;
  }
}
