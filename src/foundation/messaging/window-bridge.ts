import type { IpcWrapper } from '../contract/ipc';
import type { HostPort, WindowId } from '../contract/windows';
import { UrlHelper } from '../platform/url';
import { Messenger } from './messenger';
import { type Message, Outbox } from './wire';

export class WindowMessenger extends Messenger implements IpcWrapper {
  constructor(
    readonly myWindowId: WindowId,
    port: HostPort,
  ) {
    const outbox = new Outbox(
      (batch) => port.postMessage(batch),
      (message, error) => this.refused(message, error),
    );
    super(myWindowId, (message) => outbox.add(message));
    port.onmessage((batch) => {
      for (const message of batch as Message[]) this.receive(message);
    });
  }
}

/** This window's messages; there are none in a browser, where one window does everything itself. */
export function createWindowBridge(): IpcWrapper | undefined {
  if (!globalThis.hostApi) return undefined;
  const id = Number(UrlHelper.getCurrentQueryParameter('webContentsId'));
  if (!Number.isInteger(id) || id <= 0) throw new Error('The address of this window lacks its webContentsId');
  return new WindowMessenger(id, globalThis.hostApi.hostPort);
}
