import type { WindowId, WindowType } from '../contract/windows';
import { type PagePort, Router } from './router';
import { WindowMessenger } from './window-bridge';

/** A window without a picture: its page speaks to the real router through real message ports. */
export interface TestWindow {
  readonly id: WindowId;
  /** The messages of the page that the window shows now. */
  readonly ipc: WindowMessenger;
  /** Shows a new page; after a crash, too. */
  reload(): void;
  /** Ends the page without a word; the window stays. */
  crash(): void;
  close(): void;
}

/** A host with windows in one process. Close it at the end, or its ports keep the process alive. */
export class TestHost {
  readonly router = new Router(() => this.openTqWindow());
  /** What a message to any main window finds; `undefined` stands for "log in first". */
  openTqWindow: () => WindowId | undefined = () => this.open('Tq').id;

  private readonly pages = new Map<WindowId, MessagePort>();
  private lastId = 0;

  /** Without `page`, the window is registered but still loading: `reload` shows its first page. */
  open(type: WindowType, { page = true } = {}): TestWindow {
    const id = ++this.lastId;
    this.router.registerWindow(type, id);
    let ipc: WindowMessenger | undefined;
    const endPage = () => this.pages.get(id)?.close();
    const reload = () => {
      endPage();
      ipc = this.showPage(id);
    };
    if (page) reload();
    return {
      id,
      get ipc() {
        if (!ipc) throw new Error(`Window ${id} has no page yet`);
        return ipc;
      },
      reload,
      crash: endPage,
      close: () => {
        endPage();
        this.router.removeWindow(id);
      },
    };
  }

  close(): void {
    for (const port of this.pages.values()) port.close();
  }

  private showPage(id: WindowId): WindowMessenger {
    const { port1, port2 } = new MessageChannel();
    this.pages.set(id, port1);
    const ipc = new WindowMessenger(id, {
      onmessage: (callback) => {
        port1.onmessage = ({ data }) => callback(data);
      },
      postMessage: (messages) => port1.postMessage(messages),
      close: () => port1.close(),
    });
    this.router.connect(id, hostEnd(port2));
    return ipc;
  }
}

/** The same port in the form that the desktop host has. */
function hostEnd(port: MessagePort): PagePort {
  return {
    on: (event: string, listener: (event: { data: unknown }) => void) =>
      port.addEventListener(event, listener as unknown as EventListener),
    postMessage: (messages) => port.postMessage(messages),
    start: () => port.start(),
    close: () => port.close(),
  };
}
