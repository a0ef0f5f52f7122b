import { type IpcMainEvent, ipcMain } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { WindowId } from '#foundation/contract/windows';
import { Router } from '#foundation/messaging/router';
import type { IpcDebug } from '#foundation/messaging/traffic';
import { pagePortChannel } from './page-channels';

export interface MessageRouterOptions {
  /** Tells our user interface from every other page, which gets no port. */
  readonly isOwnPage: (url: string) => boolean;
  /** Finds or opens a main window; there is none while a login is needed. */
  readonly openTqWindow: () => WindowId | undefined;
  readonly traffic?: IpcDebug;
}

/**
 * The messages between all windows, one router for the whole host. Register each window right after making it, under
 * the id of its `webContents`, and remove it when it has closed.
 */
export function createMessageRouter({ isOwnPage, openTqWindow, traffic }: MessageRouterOptions): Router {
  const log = getLogger('MessageRouter');
  const router = new Router(openTqWindow, traffic);
  const fromOwnPage = ({ senderFrame }: IpcMainEvent) =>
    !!senderFrame && !senderFrame.parent && isOwnPage(senderFrame.url);

  ipcMain.on(pagePortChannel, (event) => {
    const [port] = event.ports;
    if (port && fromOwnPage(event)) router.connect(event.sender.id, port);
    else log.e(`Window ${event.sender.id} may not send messages, or brought no port`)();
  });
  return router;
}
