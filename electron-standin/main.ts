/**
 * Stands in for the module `electron` where Electron itself can't be had: the part of its surface that the host uses,
 * over an installed Chromium on an X display with a window manager. For development and tests.
 */
export { app } from './app';
export { BrowserWindow } from './browser-window';
export { dialog } from './dialog';
export { globalShortcut } from './global-shortcut';
export { Menu } from './menu';
export { MessageChannelMain } from './message-port';
export { nativeTheme } from './native-theme';
export { Notification } from './notification';
export { ipcMain } from './page-link';
export { protocol } from './protocol';
export { screen } from './screen';
export { session } from './session';
export {
  clipboard,
  contentTracing,
  desktopCapturer,
  nativeImage,
  powerMonitor,
  powerSaveBlocker,
  shell,
  systemPreferences,
  Tray,
} from './small-modules';
