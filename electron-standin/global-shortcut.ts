/*
 * Turns accelerators such as 'Ctrl+Shift+K' into key grabs on the X desktop. `register` starts the
 * grab, listens for the desktop's keys and stores in `registered` a function that undoes both;
 * `unregister` calls it.
 */
import type { GlobalShortcut } from 'electron';
import { runtime } from './runtime';
import { alt, control, meta, shift } from './x11-desktop';

type Surface = Pick<GlobalShortcut, 'register' | 'unregister' | 'unregisterAll' | 'isRegistered'>;

const modifiers: Readonly<Record<string, number>> = {
  Shift: shift,
  Control: control,
  Ctrl: control,
  CommandOrControl: control,
  CmdOrCtrl: control,
  Alt: alt,
  Super: meta,
  Meta: meta,
};

/** Per shortcut, what ends it. */
const registered = new Map<string, () => void>();

export const globalShortcut: Surface = {
  register(accelerator, callback) {
    const names = accelerator.split('+');
    const symbol = symbolOf(names.pop() ?? '');
    // A key without a symbol, or an accelerator already taken, is refused before anything is
    // grabbed.
    if (!symbol || registered.has(accelerator)) return false;
    const held = names.reduce((sum, name) => sum | (modifiers[name] ?? 0), 0);

    const { desktop } = runtime();
    const grabbed = desktop.grabKey(symbol, held);
    const listen = async (code: number, mask: number) => {
      // The modifiers must match exactly: with Shift held as well, 'Ctrl+K' doesn't fire. The
      // key's code is known only once the grab is done, hence the wait.
      if (mask === held && code === (await grabbed).code) callback();
    };
    desktop.on('key', listen);
    registered.set(accelerator, () => {
      desktop.off('key', listen);
      // Waits for the grab first, so a shortcut ended right away is still released.
      void grabbed.then(({ release }) => release());
    });
    return true;
  },

  unregister(accelerator) {
    registered.get(accelerator)?.();
    registered.delete(accelerator);
  },

  unregisterAll() {
    for (const accelerator of registered.keys()) globalShortcut.unregister(accelerator);
  },

  isRegistered: (accelerator) => registered.has(accelerator),
};

/** The X server's number for a key; letters, digits and function keys are enough. */
function symbolOf(key: string): number | undefined {
  const functionKey = /^F(\d+)$/.exec(key);
  // 'F1' gives 0xffbe, 'F5' 0xffc2.
  if (functionKey) return 0xffbd + Number(functionKey[1]);
  // 'K' and 'k' both give 107; a longer name such as 'Space' gives undefined, and `register`
  // answers false.
  return key.length === 1 ? key.toLowerCase().charCodeAt(0) : undefined;
}
