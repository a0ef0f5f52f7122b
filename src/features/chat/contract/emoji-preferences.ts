export { EmojiPreferences } from '../emoji/emoji-preferences';
