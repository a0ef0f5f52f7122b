/*
 * Shows notifications by running script on the anchor page and turns what happens there into
 * events here. Each object has a numbered global name on that page: `show` stores the browser's
 * notification under it and then waits for its events, and `close` reaches it by the same name.
 */
import { EventEmitter } from 'node:events';
import type { Notification as ElectronNotification, NotificationConstructorOptions } from 'electron';
import { runtime } from './runtime';

let lastId = 0;

/** A notification of the anchor's page, which the browser hands to the desktop or draws itself. */
export class Notification extends EventEmitter implements Pick<ElectronNotification, 'show' | 'close'> {
  private readonly name = `notification${++lastId}`;

  constructor(private readonly options: NotificationConstructorOptions = {}) {
    super();
  }

  static isSupported = () => true;

  show(): void {
    this.follow().catch((error) => this.emit('failed', {}, String(error)));
  }

  close(): void {
    this.run(`${this.name}.close()`).catch(() => {}); // never shown, or gone
  }

  private async follow(): Promise<void> {
    const { title = '', body = '', silent = false } = this.options;
    await runtime().chromium.grant(['notifications']);
    // Stringifying makes title and options script literals, so quotes in them can't break the
    // script.
    await this.run(`
      ${this.name} = new Notification(${JSON.stringify(title)}, ${JSON.stringify({ body, silent })});
      ${this.name}.next = () => new Promise((resolve) => {
        for (const type of ['show', 'click', 'close', 'error']) ${this.name}['on' + type] = () => resolve(type);
      });
      undefined`);
    // One round per event: 'show', 'click', 'close' takes three, and the last ends the loop.
    for (let event = ''; event !== 'close' && event !== 'error'; ) {
      event = await this.run(`${this.name}.next()`);
      this.emit(event === 'error' ? 'failed' : event, {});
    }
  }

  private async run(expression: string): Promise<string> {
    const { result } = await runtime().chromium.anchor.session.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
    });
    return result.value;
  }
}
