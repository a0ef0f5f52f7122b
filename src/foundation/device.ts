/** What a browser says about itself. */
export interface Navigator {
  readonly userAgent: string;
  readonly maxTouchPoints?: number;
}

export type Device = 'iOS' | 'iOS touch' | 'Android' | 'Mobile' | '';
export type Browser = 'Chrome' | 'Firefox' | 'Safari' | 'Edge' | '';
export type System = 'Mac' | 'Win' | 'Linux' | 'unknown';

export function deviceOf({ userAgent, maxTouchPoints = 0 }: Navigator): Device {
  if (/iPhone|iPad|iPod/.test(userAgent)) return 'iOS';
  // Tablets ask for the pages of desktop computers.
  if (userAgent.includes('Macintosh') && maxTouchPoints > 1) return 'iOS touch';
  if (userAgent.includes('Android')) return 'Android';
  return userAgent.includes('Mobi') ? 'Mobile' : '';
}

/** Each browser also names those that it wants to be taken for. */
export function browserOf({ userAgent }: Navigator): Browser {
  if (/Edg(A|iOS)?\//.test(userAgent)) return 'Edge';
  if (/Firefox|FxiOS/.test(userAgent)) return 'Firefox';
  if (/Chrome|CriOS/.test(userAgent)) return 'Chrome';
  return userAgent.includes('Safari') ? 'Safari' : '';
}

export function systemOf(navigator: Navigator): System {
  const { userAgent } = navigator;
  if (deviceOf(navigator)) return 'unknown';
  if (userAgent.includes('Macintosh')) return 'Mac';
  if (userAgent.includes('Windows')) return 'Win';
  return userAgent.includes('Linux') ? 'Linux' : 'unknown';
}

const own = (): Navigator => globalThis.navigator;
const page = globalThis as unknown as { matchMedia(query: string): { readonly matches: boolean } };

/** The device in the user's hands; `isMac` and its like mean computers. */
export const PlatformInfo = {
  isMac: () => systemOf(own()) === 'Mac',
  isWindows: () => systemOf(own()) === 'Win',
  isLinux: () => systemOf(own()) === 'Linux',
  isIos: () => deviceOf(own()).startsWith('iOS'),
  isAndroid: () => deviceOf(own()) === 'Android',
  isMobile: () => deviceOf(own()) !== '',
  /** Fingers come first; laptops may have such a screen as well. */
  isTouch: () => page.matchMedia('(pointer: coarse)').matches,
};
