import { PlatformInfo } from '#foundation/contract/client';
import { type TranslateService, textIfKnown } from '#foundation/contract/texts';
import { type Hotkey, type HotkeyModifier, parseHotkey } from '#ui/frame/contract/hotkeys';

type Texts = Pick<TranslateService, 'getTranslation' | 'getTranslationIfExists'>;

/** Wherever several are named, in this order. */
const modifiers: readonly HotkeyModifier[] = ['cmdorctrl', 'ctrl', 'alt', 'altgr', 'shift'];

/** What is printed on the key. */
function keyToLabel(name: string, texts: Texts, isMac = PlatformInfo.isMac()): string {
  const control = isMac && name === 'ctrl' ? 'control.mac' : 'control.windows';
  if (name === 'cmdorctrl' && isMac) return texts.getTranslation('app.hotkey.key.command');
  if (name === 'ctrl' || name === 'cmdorctrl') return texts.getTranslation(`app.hotkey.key.${control}`);
  if (name === 'alt') return isMac ? 'Option ⌥' : 'Alt';
  if (name === 'shift') return 'Shift ⇧';
  return textIfKnown(texts, `app.hotkey.key.${name}`) || name.charAt(0).toUpperCase() + name.slice(1);
}

export function hotkeyToLabel(hotkey: Hotkey, texts: Texts, isMac?: boolean): string {
  const held = modifiers.filter((name) => hotkey.modifiers.includes(name));
  return [...held, ...hotkey.keys].map((name) => keyToLabel(name, texts, isMac)).join(' + ');
}

/** For "Alt+Shift+D" as it is stored; nothing for a text without keys. */
export function asLabel(text: string | undefined, texts: Texts, isMac?: boolean): string {
  const hotkey = text ? parseHotkey(text) : undefined;
  return hotkey ? hotkeyToLabel(hotkey, texts, isMac) : '';
}

/** As it is stored. */
export const hotkeyToText = ({ keys, modifiers: held }: Hotkey): string =>
  [...modifiers.filter((name) => held.includes(name)), ...keys]
    .map((name) => name.charAt(0).toUpperCase() + name.slice(1))
    .join('+');
