import { EmbeddedInfo } from '#foundation/contract/client';
import { DataEventDispatcher } from '#foundation/contract/events';

export type ColorScheme = 'Light' | 'Dark';

const darkModeEnum = new DataEventDispatcher<ColorScheme>();
const darkModeBool = new DataEventDispatcher<boolean>();

/** The colours in which this window is drawn now. */
export const DarkModeHelper = {
  darkModeEnum: darkModeEnum.expose(),
  darkModeBool: darkModeBool.expose(),

  isBrowserDarkMode: (): boolean =>
    EmbeddedInfo.forceDarkMode ?? matchMedia('(prefers-color-scheme: dark)').matches,

  updateDarkModeCss(scheme: ColorScheme): void {
    const dark = scheme === 'Dark';
    const { classList } = document.documentElement;
    classList.toggle('darkMode', dark);
    classList.toggle('lightMode', !dark);
    darkModeEnum.trigger(scheme);
    darkModeBool.trigger(dark);
  },
};
