import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import type { ApiImpl } from '../api-state';
import { flags } from '../start/installation';
import { currentDisplays } from './displays';
import type { WindowFactory, WindowOptions } from './factory';
import { getDefaultLoginWindowWidth, getMaxWindowHeight } from './placement';
import type { Window } from './window';
import type { WindowList } from './window-list';

const log = getLogger('AppWindows');

/** The smallest size of windows that people work in. */
const minScreenSize = { width: 380, height: 480 } as const;

const defaultLoginHeight = 720;

const pageDrawsButtons = process.platform !== 'darwin';

const ownTitleBar: WindowOptions = flags.showWindowTitlebar
  ? {}
  : { hideTitleBar: true, hideTitleBarOverlay: pageDrawsButtons };

export const workWindow: WindowOptions = {
  ...ownTitleBar,
  width: 880,
  height: 1024,
  minWidth: minScreenSize.width,
  minHeight: minScreenSize.height,
};

/** The windows of the application's own start: connection, calls, login and main windows. */
export class AppWindows {
  readonly callWindowVisibilityChanged = new DataEventDispatcher<boolean>(false);

  constructor(
    private readonly list: WindowList,
    private readonly api: ApiImpl,
    private readonly factory: WindowFactory,
    private readonly login: {
      /** Whether the Api window had time to tell if somebody is logged in. */
      readonly isStateKnown: () => boolean;
      readonly windowClosed: () => void;
    },
  ) {}

  createApiWindow(): void {
    if (this.list.get('Api')) return;
    this.create('Api', { hidden: true, skipTaskBar: true, worksHidden: true });
  }

  createCallWindow(): void {
    if (this.list.get('Call') || !this.api.ready) return;
    const window = this.create('Call', {
      ...workWindow,
      hidden: true,
      worksHidden: true,
      preventClose: true,
      openDevTools: flags.openCallDevTools,
      stateFileName: 'tq-call-win-state.json',
      afterClose: () => this.callWindowVisibilityChanged.triggerIfChanged(false),
    });
    window?.nativeWindow.on('show', () => this.callWindowVisibilityChanged.triggerIfChanged(true));
    window?.nativeWindow.on('hide', () => this.callWindowVisibilityChanged.triggerIfChanged(false));
  }

  /** True when there is a Login window afterwards. */
  createLoginWindow(skipApiCheck = false): boolean {
    const open = this.list.get('Login');
    if (open) {
      open.focus();
      return true;
    }
    if (!skipApiCheck && !this.api.loginOrMfaRequired) return false;
    if (!this.login.isStateKnown()) {
      log.i('Not opening the login window yet, as the connection has not told who is logged in')();
      return false;
    }
    const displays = currentDisplays();
    const window = this.create('Login', {
      ...workWindow,
      width: getDefaultLoginWindowWidth(displays),
      height: Math.min(defaultLoginHeight, getMaxWindowHeight(displays) || defaultLoginHeight),
      openDevTools: flags.openLoginDevTools,
      stateFileName: 'tq-login-win-state.json',
      afterClose: this.login.windowClosed,
    });
    return !!window;
  }

  /** Only the first one remembers its place; the others open beside it. */
  createTqWindow(reason: string): Window | undefined {
    log.i(`New main window: ${reason}`)();
    const beside = this.list.all('Tq').at(-1);
    const window = this.create('Tq', {
      ...workWindow,
      width: 1280,
      height: 860,
      asksBeforeClose: true,
      stateFileName: beside ? undefined : 'tq-main-win-state.json',
    });
    if (beside && window) {
      const { x, y, width, height } = beside.getBounds();
      window.setBounds({ x: x + 30, y: y + 30, width, height });
    }
    return window;
  }

  private create(type: 'Api' | 'Call' | 'Login' | 'Tq', options: WindowOptions): Window | undefined {
    return createSafely(this.factory, type, options);
  }
}

/** A window that cannot be made must not take the host along. */
export function createSafely(
  factory: WindowFactory,
  type: Exclude<WindowType, 'Browser' | 'ErrorReport' | 'GenericChromeWindow'>,
  options: WindowOptions,
): Window | undefined {
  try {
    return factory.createSomeWindow(type, options);
  } catch (error) {
    log.e(`Failed to create the ${type} window`, error)();
    return undefined;
  }
}
