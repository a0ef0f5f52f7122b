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

export const desktopCapturer = {
  getSources: async (): Promise<Electron.DesktopCapturerSource[]> => {
    unavailable('pictures of other windows');
    return [];
  },
};

export const contentTracing: Pick<Electron.ContentTracing, 'startRecording' | 'stopRecording'> = {
  startRecording: async () => unavailable('content tracing'),
  stopRecording: async (path = '') => path,
};

export class Tray extends EventEmitter implements Pick<Electron.Tray, 'setToolTip' | 'destroy'> {
  constructor() {
    super();
    unavailable('tray icon');
  }

  setImage(): void {}
  setToolTip(): void {}
  setContextMenu(): void {}
  destroy(): void {}
}

export class Menu implements Pick<Electron.Menu, 'popup'> {
  items: Electron.MenuItemConstructorOptions[] = [];

  static buildFromTemplate(items: Electron.MenuItemConstructorOptions[]): Menu {
    return Object.assign(new Menu(), { items });
  }

  static setApplicationMenu(menu: Menu | null): void {
    if (menu) unavailable('menu bar');
  }

  popup(): void {
    unavailable('context menu');
  }
}
