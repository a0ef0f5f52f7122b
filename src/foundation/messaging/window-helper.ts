import type { AppWindow, WindowType } from '../contract/windows';
import { DesktopShellFlags, MobileNativeHelper } from '../platform/shell';
import { isQueryParameterTrue, UrlHelper } from '../platform/url';

const typeByName: Readonly<Record<string, AppWindow>> = {
  api: 'Api',
  call: 'Call',
  login: 'Login',
  notification: 'Notification',
  tq: 'Tq',
  presence: 'Presence',
  ccdashboard: 'CcDashboard',
};

/** What a page needs to know about its window, from its address; nothing where there is no page. */
export function describeWindow(address: string | undefined, desktopHost: boolean, phoneShell: boolean) {
  const query = address && new URL(address).search;
  const anyCase = (name: string) =>
    address && new URL(address.toLowerCase()).searchParams.getAll(name).at(-1);

  const windowType = (): WindowType | undefined => {
    if (!address) return undefined;
    if (!desktopHost) return 'Browser';
    const name = anyCase('windowtype');
    const type = name && typeByName[name];
    const url = address.toLowerCase();
    if (!type) throw new Error(`Unknown window type ${name || url} from url ${url}`);
    return type;
  };
  const titlebarHidden = () =>
    phoneShell ||
    UrlHelper.extractQueryStringParameter(query, 'translationScope')?.startsWith('native') ||
    (desktopHost && anyCase('titlehidden') === 'true');
  const windowId = Number.parseInt(UrlHelper.extractQueryStringParameter(query, 'windowId') ?? '', 10);

  return {
    windowType: windowType(),
    titlebarHidden: !!titlebarHidden(),
    titlebarOverlayHidden: desktopHost && anyCase('hidetitlebaroverlay') === 'true',
    windowId: Number.isSafeInteger(windowId) ? windowId : undefined,
    roundedWindowCorners: isQueryParameterTrue(query, 'roundedWindowCorners'),
    drawWindowBorders: isQueryParameterTrue(query, 'drawWindowBorders'),
    showMinMaxButtons: isQueryParameterTrue(query, 'showMinMaxButtons'),
  };
}

const current = describeWindow(
  'document' in globalThis ? globalThis.location?.href : undefined,
  DesktopShellFlags.desktopHost,
  MobileNativeHelper.mobileNative,
);

/** What this window is, read once from its address. */
export const WindowHelper = {
  ...current,
  desktopHost: current.windowType !== 'Browser',
  inWindow: (...types: WindowType[]) => types.some((type) => type === current.windowType),
};
