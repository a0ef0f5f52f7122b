/** What the host uses of Electron's smaller modules; where this machine has nothing of the kind, the host is told so. */
import { execFile } from 'node:child_process';
import { EventEmitter } from 'node:events';
import type * as Electron from 'electron';
import { runtime } from './runtime';
import { unavailable } from './unavailable';

class PowerMonitor extends EventEmitter implements Pick<Electron.PowerMonitor, 'getSystemIdleTime'> {
  private idleMsecs = 0;

  /** The X server answers later, so this is what it said the last time. */
  getSystemIdleTime(): number {
    void runtime()
      .desktop.idleMsecs()
      .then((idle) => {
        this.idleMsecs = idle;
      });
    return Math.floor(this.idleMsecs / 1000);
  }
}

export const powerMonitor = new PowerMonitor();

export const powerSaveBlocker: Pick<Electron.PowerSaveBlocker, 'start' | 'stop' | 'isStarted'> = {
  start: () => {
    unavailable('staying awake');
    return 1;
  },
  stop: () => true,
  isStarted: () => false,
};

export const shell: Pick<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder'> = {
  openExternal: (url) => openWithDesktop(url),
  openPath: (path) =>
    openWithDesktop(path).then(
      () => '',
      (error) => String(error),
    ),
  showItemInFolder: (path) => void shell.openPath(path),
};

function openWithDesktop(what: string): Promise<void> {
  return new Promise((resolve, reject) => {
    execFile('xdg-open', [what], (error) => (error ? reject(error) : resolve()));
  });
}

type ReadableText = Pick<Electron.Clipboard, 'readText'>;

const selectionNamed = (name: 'clipboard' | 'primary'): ReadableText => ({
  readText: () =>
    new Promise((resolve) => {
      execFile('xclip', ['-out', '-selection', name], { timeout: 500 }, (error, text) => {
        // An empty selection is an error too, but then the program exists.
        if (error?.code === 'ENOENT') unavailable('the clipboard');
        resolve(text);
      });
    }),
});

export const clipboard: ReadableText & { readonly selection: ReadableText } = {
  ...selectionNamed('clipboard'),
  selection: selectionNamed('primary'),
};

export const desktopCapturer = {
  getSources: async (): Promise<Electron.DesktopCapturerSource[]> => {
    unavailable('pictures of other windows');
    return [];
  },
};

/** Only macOS has such preferences. */
export const systemPreferences: Pick<
  Electron.SystemPreferences,
  'getMediaAccessStatus' | 'askForMediaAccess'
> = {
  getMediaAccessStatus: () => 'granted',
  askForMediaAccess: async () => true,
};

export const contentTracing: Pick<Electron.ContentTracing, 'startRecording' | 'stopRecording'> = {
  startRecording: async () => unavailable('content tracing'),
  stopRecording: async (path = '') => path,
};

/** Only tray and badges show pictures, and neither is here; so they are as empty as they may be. */
class NoImage {
  isEmpty = () => true;
  resize = () => this;
  toBitmap = () => Buffer.alloc(0);
}

const noImage = () => new NoImage() as unknown as Electron.NativeImage;

export const nativeImage: Pick<
  typeof Electron.nativeImage,
  'createEmpty' | 'createFromPath' | 'createFromBitmap' | 'createFromDataURL'
> = { createEmpty: noImage, createFromPath: noImage, createFromBitmap: noImage, createFromDataURL: noImage };

export class Tray extends EventEmitter implements Pick<Electron.Tray, 'setImage' | 'setToolTip' | 'destroy'> {
  constructor() {
    super();
    unavailable('tray icon');
  }

  setImage(): void {}
  setToolTip(): void {}
  setContextMenu(): void {}
  destroy(): void {}
}
