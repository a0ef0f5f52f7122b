import { systemClock } from '#foundation/clock';
import type { SettingsStoreService, StoredSetting } from '#ui/frame/contract/settings-store';
import { EmojiText } from './emoji-text';

/** How often and how lately each emoji was used. */
type Usage = Readonly<Record<string, { readonly count: number; readonly usedAt: number }>>;

const maxRemembered = 40;
const maxOffered = 16;
/** An emoji that was used once today comes before one that was used often a year ago. */
const halfLifeMsecs = 14 * 24 * 3600_000;

/** The emojis that the user likes, in messages and as reactions. */
export class EmojiPreferences {
  /** From 0 for the usual yellow to 5. */
  readonly emojiSkinTonePreference: StoredSetting<number>;
  readonly topEmojis: StoredSetting<Usage>;
  readonly topReactions: StoredSetting<Usage>;

  constructor(
    store: Pick<SettingsStoreService, 'dataEvent'>,
    private readonly now = () => systemClock.now(),
  ) {
    const usage = (key: string) => store.dataEvent<Usage>({ key, storeLocation: 'Server', defaultValue: {} });
    this.topEmojis = usage('usedEmojis');
    this.topReactions = usage('usedReactions');
    this.emojiSkinTonePreference = store.dataEvent({
      key: 'emojiSkinTone',
      storeLocation: 'Server',
      defaultValue: 0,
    });
  }

  destroy(): void {
    for (const setting of [this.topEmojis, this.topReactions, this.emojiSkinTonePreference])
      setting.destroy();
  }

  rememberEmojis(text: string): Promise<unknown> {
    return this.remember(this.topEmojis, EmojiText.getOnlyEmojis(text, true));
  }

  rememberReaction(reaction: string): Promise<unknown> {
    return this.remember(this.topReactions, [reaction]);
  }

  private async remember(setting: StoredSetting<Usage>, emojis: readonly string[]): Promise<void> {
    if (!emojis.length) return;
    const usedAt = this.now();
    await setting.update((usage) => {
      const used = emojis.map((emoji) => [emoji, { count: (usage[emoji]?.count ?? 0) + 1, usedAt }] as const);
      const changed = { ...usage, ...Object.fromEntries(used) };
      const kept = this.sorted(changed).slice(0, maxRemembered);
      return Object.fromEntries(kept.map((emoji) => [emoji, changed[emoji]!]));
    });
  }

  top(usage: Usage): readonly string[] {
    return this.sorted(usage).slice(0, maxOffered);
  }

  private sorted(usage: Usage): string[] {
    const now = this.now();
    const weight = ([, { count, usedAt }]: [string, Usage[string]]) =>
      count * 0.5 ** ((now - usedAt) / halfLifeMsecs);
    return Object.entries(usage)
      .sort((a, b) => weight(b) - weight(a))
      .map(([emoji]) => emoji);
  }
}
