import { getLogger } from '#foundation/contract/logging';
import { createIpcServer } from '#foundation/contract/messaging';
import type { Target } from '#foundation/contract/windows';
import type { Messenger } from '#foundation/messaging/messenger';
import { testFailures } from './contract/test-failures';
import { type WindowManagementService, windowManagementDescription } from './contract/windows';
import { findMarkedNumber, findMarkedText } from './os/marked-number';
import { openExternal } from './outside-links';
import { diagnose } from './windows/diagnostics';
import { createErrorReportWindow, type ReportFacts } from './windows/error-report';
import { findFocusedWindowIn } from './windows/forward';
import type { Window } from './windows/window';
import type { WindowManagmentImpl } from './windows/window-manager';

const log = getLogger('WindowService');

export interface WindowServiceOptions extends ReportFacts {
  readonly quit: () => void;
}

/** What concerns the asking page's own window. */
type OwnWindowMember =
  | 'setWindowSize'
  | 'setWindowPosition'
  | 'getWindowPosition'
  | 'minimizeWindow'
  | 'toggleMaximizeWindow'
  | 'closeWindow'
  | 'setWindowTitle'
  | 'setWindowHostColors'
  | 'setFocusable'
  | 'getLastFocusTime'
  | 'registerHotkey'
  | 'unregisterHotkey'
  | 'onHotkey';

/** Each page works these out for itself. */
type PageMember = 'currentWindowAndAppFocused' | 'currentWindowMaximizeState';

/** Lets pages ask for what only the host can do to windows. */
export function serveWindowManagement(
  ipc: Messenger,
  manager: WindowManagmentImpl,
  options: WindowServiceOptions,
): void {
  const { state, focus, content, list } = manager;
  const service: Omit<WindowManagementService, OwnWindowMember | PageMember> = {
    userFocusedWindowId: focus.userFocusedWindowId,
    appFocused: focus.appFocused,
    focusedWindowType: focus.focusedWindowType,
    onWindowIdMaximizeStateChanged: state.onWindowIdMaximizeStateChanged,
    onWindowTypeOpenStateChanged: state.onWindowTypeOpenStateChanged,
    onVisibleWindowsChanged: state.onVisibleWindowsChanged,
    onTqWindowListChange: state.onTqWindowListChange,
    callWindowVisibilityChanged: manager.windows.callWindowVisibilityChanged,
    callWindowManuallyOpened: manager.callWindow.callWindowManuallyOpened,

    setIgnoreMouseEvents: async (ignore) => manager.notification.setIgnoreMouseEvents(ignore),
    showCallWindow: async (manually, reason) => manager.callWindow.showCallWindow(manually, reason),
    showPresenceWindow: async () => manager.presence.show(),
    showCcDashboardWindow: async () => manager.ccDashboard.show(),

    openTimeline: (jid, room) => content.openTimeline(jid, room),
    openTimelineWithSettings: (settings) => content.openTimelineWithSettings(settings),
    openUnifiedSettings: async (section, profileOnly) => content.openUnifiedSettings(section, profileOnly),
    openDocumentation: async (file, chapter) => content.openDocumentation(file, chapter),
    triggerFocusGlobalSearch: () => manager.activation.triggerFocusGlobalSearch(),
    dialMarkedNumber: async () => {
      const number = await findMarkedNumber().catch((error) => log.reason('Read what is marked', error)());
      if (number) void manager.outsideCalls.initiateCall(number);
      else manager.activation.triggerFocusGlobalSearch();
    },
    scanMarkedCard: async () => {
      const text = await findMarkedText().catch((error) => log.reason('Read what is marked', error)());
      await content.openAppUrl(`?${new URLSearchParams({ app: 'VcardScanner', text: text || '' })}`);
    },
    openExternal,
    openThirdPartyLogin: (authUrl) => manager.outside.openThirdPartyLoginWindow(authUrl),

    createErrorReportWindow: async (request) => createErrorReportWindow(manager.outside, request, options),
    triggerHeapSnapshot: async (windowId) => {
      const window = list.byId(windowId);
      if (!window) throw new Error(`Can not find a window with id ${windowId}`);
      await diagnose.snapshot(window);
    },
    diagnose: async (diagnosis, windowType) => {
      const window = findFocusedWindowIn(list.all(windowType));
      if (!window) throw new Error(`There is no ${windowType} window`);
      await diagnose[diagnosis](window);
    },
    failForTest: (failure) => testFailures[failure](),
    forceQuit: options.quit,
  };

  const forCaller = (caller: Target) => {
    const window = typeof caller === 'number' ? list.getWindowByWebContentsId(caller) : undefined;
    if (!window) throw new Error(`No window for ${caller}`);
    return ownWindow(manager, window);
  };
  createIpcServer(ipc, service as WindowManagementService, windowManagementDescription, forCaller);
}

function ownWindow(
  { sizes, lock, appearance, hotkeys, titles }: WindowManagmentImpl,
  window: Window,
): Pick<WindowManagementService, OwnWindowMember> {
  const { nativeWindow, windowId } = window;
  return {
    setWindowSize: (width, height, animate = false) =>
      lock.run('size', windowId, () => sizes.request(window, width, height, animate)),
    setWindowPosition: (relative, left, top, animate) => {
      const from = relative ? window.getBounds() : { x: 0, y: 0 };
      const position = { x: from.x + left, y: from.y + top };
      window.drag(position, animate);
      sizes.moved(window, position);
    },
    getWindowPosition: async () => window.beginDrag(),
    minimizeWindow: () => nativeWindow.minimize(),
    toggleMaximizeWindow: () => (window.maximized ? nativeWindow.unmaximize() : nativeWindow.maximize()),
    // As if the user had clicked: some windows only hide.
    closeWindow: () => nativeWindow.close(),

    setWindowTitle: (appName, title) => titles.updateWindowTitle(window, appName, title),
    setWindowHostColors: (colors) => appearance.setHostColors(window, colors),
    setFocusable: async (focusable) =>
      lock.run('focusable', windowId, () => {
        window.focusable = focusable;
      }),
    getLastFocusTime: async () => window.lastFocusTimestamp,

    registerHotkey: async (hotkey, keys) => hotkeys.registerHotkey(window, hotkey, keys),
    unregisterHotkey: async (hotkey) => hotkeys.unregisterHotkey(window, hotkey),
    onHotkey: hotkeys.onHotkey(window),
  };
}
