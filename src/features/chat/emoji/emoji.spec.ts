import compact from 'emojibase-data/de/compact.json';
import versions from 'emojibase-data/versions/emoji.json';
import { describe, expect, it } from 'vitest';
import { EmojiFinder } from './emoji-finder';
import { EmojiText } from './emoji-text';

describe('emojis in a text', () => {
  it.each([
    ['👍🏽', true, true],
    ['❤️', true, true],
    ['👨‍👩‍👧‍👦🇩🇪', false, true],
    ['ok 👍', false, false],
    ['7', false, false],
    ['', false, false],
  ])('%s: one %s, only emojis %s', (text, single, only) => {
    expect([EmojiText.isSingleEmoji(text), EmojiText.onlyEmojis(text)]).toEqual([single, only]);
  });

  it('are found in order, each once if wanted', () => {
    expect(EmojiText.getOnlyEmojis('a 🎉 b 👍🏽🎉 3')).toEqual(['🎉', '👍🏽', '🎉']);
    expect(EmojiText.getOnlyEmojis('🎉👍🏽🎉', true)).toEqual(['🎉', '👍🏽']);
  });
});

it('finds emojis by their names, the exact ones first, written as other programs write them', async () => {
  const finder = await EmojiFinder.load('de');
  const [thumb] = finder.search('Daumen hoch', 5);
  expect(thumb).toMatchObject({ emoji: '👍', label: 'Daumen hoch' });
  expect(thumb?.skins[2]).toBe('👍🏽');
  expect(finder.search('herz', 15)).toHaveLength(15);
});

it('offers all emojis that our own font can draw, and no others', async () => {
  const known = Object.entries(versions).flatMap(([version, codes]) => (Number(version) <= 15 ? codes : []));
  const drawn = compact.filter(({ hexcode, group = 2 }) => group !== 2 && known.includes(hexcode));
  const { groups } = await EmojiFinder.load('de');
  const offered = groups.flatMap(({ emojis }) => emojis.map(({ label }) => label));
  expect(offered.toSorted()).toEqual(drawn.map(({ label }) => label).toSorted());
});
