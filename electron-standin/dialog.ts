/*
 * Shows a message box by filling a blank window with text and buttons, then waits for a click or
 * for the window to close, whichever comes first.
 */
import type { Dialog, MessageBoxOptions, MessageBoxReturnValue } from 'electron';
import { BrowserWindow } from './browser-window';

/** Message boxes, drawn by a window of our own. */
export const dialog = { showMessageBox } as unknown as Pick<Dialog, 'showMessageBox'>;

async function showMessageBox(
  ...args: [options: MessageBoxOptions] | [window: unknown, options: MessageBoxOptions]
): Promise<MessageBoxReturnValue> {
  // The options come last in both call forms; the parent window, if given, isn't used.
  const {
    title = '',
    message,
    detail = '',
    buttons = ['OK'],
    cancelId = 0,
  } = args.at(-1) as MessageBoxOptions;
  const window = new BrowserWindow({ title, width: 440, height: 200, alwaysOnTop: true });
  const closed = new Promise<number>((resolve) => window.once('closed', () => resolve(cancelId)));
  // Runs in the page, so the texts are put in as JSON literals. A click answers the button's
  // index: 1 for 'No' in ['Yes', 'No'].
  const fill = `new Promise((resolve) => {
    document.title = ${JSON.stringify(title)};
    document.body.style = 'font: 15px sans-serif; margin: 24px; white-space: pre-line';
    const add = (tag, text) => Object.assign(document.body.appendChild(document.createElement(tag)), { textContent: text });
    add('b', ${JSON.stringify(message)});
    add('p', ${JSON.stringify(detail)});
    ${JSON.stringify(buttons)}.forEach((text, index) => {
      add('button', text).onclick = () => resolve(index);
    });
  })`;
  await window.loadURL('about:blank');
  // Closing the window can make the script fail; the answer is then left to `closed`, which gives
  // `cancelId`.
  const chosen = window.webContents.executeJavaScript(fill).catch(() => closed) as Promise<number>;
  const response = await Promise.race([chosen, closed]);
  window.destroy();
  return { response, checkboxChecked: false };
}
