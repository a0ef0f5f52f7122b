import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';

const { desktopHost } = DesktopShellFlags;
const { mobileNative } = MobileNativeHelper;

/** What `:::customPermission{name=desktop}` may name, and whether it is the program that shows the handbook. */
export const programs: Readonly<Record<string, boolean>> = {
  desktop: desktopHost,
  phone: mobileNative,
  browser: !desktopHost && !mobileNative,
};
