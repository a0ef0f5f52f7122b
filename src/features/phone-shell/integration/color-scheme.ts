import type { LayoutingPreferences } from '#ui/frame/contract/app-type';

/** What the phone paints around the page: its status line above, and whatever shines through. */
export interface ShellColors {
  readonly darkMode: boolean;
  readonly windowBackgroundColor: string;
  readonly statusBarColor: string;
}

interface Shown {
  readonly dark: boolean;
  readonly preferences?: Pick<LayoutingPreferences, 'forceDarkMode' | 'backgroundColor'>;
  /** Pictures of several people fill the whole screen. */
  readonly conferenceOnSmallScreen: boolean;
}

/** Behind pictures, and behind everything in dark mode. */
const night = '#121416';
const day = '#FBFBFB';
const statusBar = '#1F2648FF';

/** Phones know nothing of our style sheets. */
const isPlainColor = (color = '') => /^#([\da-f]{6}|[\da-f]{8})$/i.test(color);

export function shellColors({ dark, preferences, conferenceOnSmallScreen }: Shown): ShellColors {
  const darkMode = preferences?.forceDarkMode ?? dark;
  const wanted = preferences?.backgroundColor;
  const background = wanted && isPlainColor(wanted) ? wanted : darkMode ? night : day;
  return {
    darkMode,
    windowBackgroundColor: conferenceOnSmallScreen ? night : background,
    statusBarColor: statusBar,
  };
}
