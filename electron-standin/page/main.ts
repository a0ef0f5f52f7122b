/** The `electron` module of preload scripts, on a plain page of the browser. */
import { decode, encode } from '../codec';
import { watchCloseRequests } from './close-requests';
import { offerContextMenu } from './context-menu';
import { IpcRenderer } from './ipc-renderer';
import { askHostBeforeKeys } from './keys';
import type { FromPage, PageSettings, ToPage } from './protocol';
import { WebFrame } from './web-frame';

/**
 * Wires the page's parts to a single connection, so messages, zoom and menu requests share one
 * batch and keep their order. Key questions don't use it: they go to `keyUrl`, since they need an
 * answer before the event goes on.
 */
export function createElectron(settings: PageSettings) {
  const leave = watchCloseRequests();
  const connection = connect(settings);
  const ipcRenderer = new IpcRenderer(connection, leave);
  const webFrame = new WebFrame((factor) => connection.post(['zoom', factor]));
  const contextBridge = {
    // Properties defined this way can't be written or redefined, so exposing another object under
    // the same key throws. Freezing covers the top level of `api` only; nested objects stay
    // changeable.
    exposeInMainWorld: (key: string, api: object) =>
      Object.defineProperty(globalThis, key, { value: Object.freeze(api), enumerable: true }),
  };
  askHostBeforeKeys(settings.keyUrl);
  offerContextMenu((params) => connection.post(['context menu', params]));

  const electron = { ipcRenderer, webFrame, contextBridge };
  return {
    require: (name: string) => {
      if (name === 'electron' || name === 'electron/renderer') return electron;
      throw new Error(`module not found: ${name}`);
    },
    process: {
      argv: settings.argv,
      arch: settings.arch,
      platform: settings.platform,
      env: {},
      getProcessMemoryInfo,
    },
  };
}

/** Sends what is posted within one task together. */
function connect({ binding, inbox }: PageSettings) {
  const page = globalThis as unknown as Record<string, unknown>;
  const toHost = page[binding] as (text: string) => void;
  // From here on only this closure holds the function, and scripts that run later don't find it on
  // the global object.
  delete page[binding];

  let batch: string[] = [];
  const flush = () => {
    toHost(`[${batch.join(',')}]`);
    batch = [];
  };
  const post = (message: FromPage) => {
    if (batch.push(encode(message)) === 1) queueMicrotask(flush);
  };
  const listen = (receive: (message: ToPage) => void) => {
    const value = (text: string) => (decode(text) as ToPage[]).forEach(receive);
    // Not enumerable, so it stays out of listings of the global object's keys, while the host can
    // still call it by name.
    Object.defineProperty(page, inbox, { value, enumerable: false });
  };
  // Posted before anything else can get hold of `post`, so it leads the first batch.
  post(['hello']);
  return { post, listen };
}

/** In kilobytes, as far as a page can know it. */
async function getProcessMemoryInfo() {
  const { memory } = performance as Performance & { memory?: { totalJSHeapSize: number } };
  const used = Math.round((memory?.totalJSHeapSize ?? 0) / 1024);
  return { private: used, residentSet: used, shared: 0 };
}
