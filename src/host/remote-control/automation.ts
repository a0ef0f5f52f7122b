import { createRequire } from 'node:module';
import { getLogger } from '#foundation/contract/logging';

/** The part of the input library that we use; its packages for the three systems are alike. */
export interface Automation {
  getMousePos(): { readonly x: number; readonly y: number };
  getScreenSize(): { readonly width: number; readonly height: number };
  moveMouse(x: number, y: number): void;
  mouseClick(button: 'left' | 'right', double?: boolean): void;
  mouseToggle(direction: 'down' | 'up', button: 'left' | 'right'): void;
  keyToggle(key: string, direction: 'down' | 'up'): void;
  keyTap(key: string, modifier: string): void;
  /** The handle of the window in front, whatever program it belongs to. */
  getActiveWindow(): number;
  getWindowTitle(handle: number): string;
}

const packages: Partial<Record<NodeJS.Platform, string>> = {
  win32: '@nut-tree-fork/libnut-win32',
  darwin: '@nut-tree-fork/libnut-darwin',
  linux: '@nut-tree-fork/libnut-linux',
};

const log = getLogger('Automation');

/** Without a display of the kind that it knows, the library would end the whole host. */
const isSupported = process.platform !== 'linux' || !!process.env.DISPLAY;

export type LoadedAutomation =
  | { readonly status: 'Supported'; readonly automation: Automation }
  | { readonly status: 'Error' | 'NotSupported'; readonly error?: string };

export function loadInputAutomation(): LoadedAutomation {
  const name = packages[process.platform];
  if (!name || !isSupported) return { status: 'NotSupported' };
  try {
    return { status: 'Supported', automation: createRequire(import.meta.url)(name) };
  } catch (error) {
    log.reason('Load the input automation', error, { logErrorAsWarn: true })();
    return { status: 'Error', error: String(error) };
  }
}

/** For the log: the handle and title of the window that has the foreground. */
export function describeForeground(loaded: LoadedAutomation): string {
  if (loaded.status !== 'Supported') return 'unknown, as the automation library is unavailable';
  try {
    const handle = loaded.automation.getActiveWindow();
    return `${handle} ${loaded.automation.getWindowTitle(handle)}`;
  } catch (error) {
    return `unknown: ${error}`;
  }
}
