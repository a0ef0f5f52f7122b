import edition from '#assets/branding/edition.json';
import type { WindowColors, WindowPalette } from '../contract/windows';

export interface Frame {
  /** Nothing of the window is painted by the system. */
  readonly transparent: boolean;
  readonly windowBackgroundTransparent: boolean;
  /** The page draws the title bar. */
  readonly hideTitleBar: boolean;
  /** The system draws its buttons over the page's title bar. */
  readonly titlebarOverlay: boolean;
}

export interface ColorsToSet {
  readonly backgroundColor?: string;
  readonly titlebarOverlaySupported: boolean;
  readonly titlebarOverlay?: {
    readonly color?: string;
    readonly symbolColor?: string;
    readonly height: number;
  };
}

export function windowColorsToSet(
  colors: WindowColors,
  frame: Frame,
  platform: string = process.platform,
): ColorsToSet {
  if (frame.transparent) return { titlebarOverlaySupported: false };
  const { windowBackground, windowSymbolBackground, windowSymbolForeground } = colors;
  const background = (color?: string) => (frame.windowBackgroundTransparent ? '#00000000' : color);
  const titlebarOverlaySupported =
    frame.hideTitleBar && frame.titlebarOverlay && (platform === 'win32' || platform === 'linux');
  if (!titlebarOverlaySupported) {
    return { backgroundColor: background(windowBackground), titlebarOverlaySupported };
  }
  return {
    titlebarOverlaySupported,
    backgroundColor: background(windowSymbolBackground),
    titlebarOverlay: { color: windowSymbolBackground, symbolColor: windowSymbolForeground, height: 25 },
  };
}

export const basePalette: WindowPalette = {
  light: {
    windowBackground: '#FBFBFB',
    windowSymbolForeground: '#ffffff',
    windowSymbolBackground: edition.theme_color,
  },
  dark: {
    windowBackground: '#121416',
    windowSymbolForeground: '#ffffff',
    windowSymbolBackground: edition.theme_color,
  },
};

/** For each colour the first palette that has it. */
export function mergePalettes(dark: boolean, ...palettes: (WindowPalette | undefined)[]): WindowColors {
  const mode = dark ? 'dark' : 'light';
  const first = (color: keyof WindowColors) =>
    palettes.map((palette) => palette?.[mode][color]).find((value) => value !== undefined && value !== null);
  return {
    windowBackground: first('windowBackground'),
    windowSymbolForeground: first('windowSymbolForeground'),
    windowSymbolBackground: first('windowSymbolBackground'),
  };
}
