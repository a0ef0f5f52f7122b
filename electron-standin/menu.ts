/*
 * Draws a popup menu inside the page of the focused window and carries out the choice in the host.
 * `popup` sends labels and flags into the page, `drawInPage` answers with an index, and that index
 * finds the item with its role or click handler, which never leave the host. A role becomes an
 * editing command for the page; otherwise the item's own `click` is called.
 */
import type * as Electron from 'electron';
import { BrowserWindow } from './browser-window';
import { unavailable } from './unavailable';

type Item = Electron.MenuItemConstructorOptions;

interface DrawnItem {
  readonly label: string;
  readonly enabled: boolean;
  readonly line: boolean;
}

/** A menu that a page shows; there is no place for a menu bar. */
export class Menu implements Pick<Electron.Menu, 'popup'> {
  items: Item[] = [];

  static buildFromTemplate(items: Item[]): Menu {
    return Object.assign(new Menu(), { items });
  }

  static setApplicationMenu(menu: Menu | null): void {
    if (menu) unavailable('menu bar');
  }

  popup({ x = 0, y = 0 }: Electron.PopupOptions = {}): void {
    const window = BrowserWindow.getFocusedWindow();
    if (window) this.choose(window, x, y).catch(() => {}); // closed meanwhile
  }

  private async choose(window: BrowserWindow, x: number, y: number): Promise<void> {
    const items = this.items.map(
      ({ label = '', enabled = true, type }): DrawnItem => ({ label, enabled, line: type === 'separator' }),
    );
    // The function travels as its source text, so `drawInPage` can use nothing but its parameters
    // and what the page itself has.
    const call = `(${drawInPage})(${JSON.stringify(items)}, ${x}, ${y})`;
    // For -1 there is no item, and both branches below do nothing.
    const chosen = this.items[(await window.webContents.executeJavaScript(call)) as number];
    if (chosen?.role) await edit(window, chosen.role);
    else chosen?.click?.(chosen as never, window as never, {} as never);
  }
}

/** The browser's editing commands have the names of Electron's roles, and come along with a key. */
async function edit({ webContents }: BrowserWindow, command: string): Promise<void> {
  const key = { type: 'rawKeyDown', commands: [command] };
  await webContents.debugger.sendCommand('Input.dispatchKeyEvent', key);
}

/** Answers which item was chosen, or -1. */
function drawInPage(items: readonly DrawnItem[], x: number, y: number): Promise<number> {
  const menu = Object.assign(document.createElement('div'), { role: 'menu', popover: 'auto' });
  menu.style.cssText = `position: fixed; margin: 0; padding: 4px; font: 14px sans-serif; left: ${x}px; top: ${y}px`;
  const chosen = new Promise<number>((resolve) => {
    items.forEach(({ label, enabled, line }, index) => {
      const item = menu.appendChild(document.createElement(line ? 'hr' : 'button'));
      // A line can't be chosen but keeps its place in the count: in cut, line, paste, the last
      // answers 2, as in `items`.
      if (line) return;
      Object.assign(item, { role: 'menuitem', textContent: label, disabled: !enabled });
      item.style.cssText = 'display: block; width: 100%; border: 0; padding: 6px 16px; text-align: start';
      item.onmousedown = (event) => event.preventDefault(); // the text keeps its selection
      item.onclick = () => resolve(index);
    });
    // An 'auto' popover closes by itself on Escape or a click elsewhere. If an item was chosen
    // first, this -1 comes too late, as a promise settles once.
    menu.ontoggle = ({ newState }) => newState === 'closed' && resolve(-1);
  });
  document.body.append(menu);
  menu.showPopover();
  return chosen.finally(() => menu.remove());
}
