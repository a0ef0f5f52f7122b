import type { IpcWrapper } from '../contract/ipc';
import type { HostPort, WindowId } from '../contract/windows';
import { UrlHelper } from '../platform/url';
import { PortMessenger } from './port-messenger';

export class WindowMessenger extends PortMessenger implements IpcWrapper {
  constructor(
    readonly myWindowId: WindowId,
    port: HostPort,
  ) {
    super(myWindowId, port);
  }
}

/** This window's messages; there are none in a browser, where one window does everything itself. */
export function createWindowBridge(): IpcWrapper | undefined {
  if (!globalThis.hostApi) return undefined;
  const id = Number(UrlHelper.getCurrentQueryParameter('webContentsId'));
  if (!Number.isInteger(id) || id <= 0) throw new Error('The address of this window lacks its webContentsId');
  return new WindowMessenger(id, globalThis.hostApi.hostPort);
}
