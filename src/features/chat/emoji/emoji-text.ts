const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' });
const emoji = /\p{RGI_Emoji}|\p{Emoji_Presentation}|\p{Extended_Pictographic}\uFE0F?/v;
const allEmojis = new RegExp(emoji, 'gv');
const wholeEmoji = new RegExp(`^(?:${emoji.source})$`, 'v');

/** The characters as people count them, each emoji as one. */
const segmentInput = (text = ''): string[] => Array.from(segmenter.segment(text), ({ segment }) => segment);

const isEmoji = (character: string) => wholeEmoji.test(character);

const findAll = (text = ''): string[] => text.match(allEmojis) ?? [];

/** Finds the emojis in a text. */
export const EmojiText = {
  segmentInput,

  onlyEmojis(text = ''): boolean {
    // Most texts are known by their first letter.
    for (const { segment } of segmenter.segment(text)) if (!isEmoji(segment)) return false;
    return text !== '';
  },

  isSingleEmoji: (text = ''): boolean => segmentInput(text).length === 1 && isEmoji(text),

  getOnlyEmojis: (text: string, distinct = false): string[] =>
    distinct ? [...new Set(findAll(text))] : findAll(text),
};
