import { inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService, type WindowPalette } from '#host/contract/windows';
import type { AppType } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AreaType } from '#ui/frame/contract/view-port';
import { type FrameArea, frameOf } from '../areas/areas';
import { OpenAppInWindowService } from '../contract/other-windows';
import { LayoutManagerImpl } from '../layout/layout-manager';
import { registerEntities } from './entities';

/** A window for one purpose. */
export interface SmallWindow {
  readonly areas: readonly FrameArea[];
  /** What it shows all the time. */
  readonly main?: AppType;
  /** What else opens here; a main window takes all other apps. */
  readonly opens?: readonly (readonly [AppType, AreaType])[];
  /** People, lines and the like can be looked at and added here; what fills a window goes to a main one. */
  readonly opensEntities?: boolean;
  /** Of the frame that the system draws around a page with a title bar of its own. */
  readonly colors?: WindowPalette;
}

const [light, dark, ink] = ['#FBFBFB', '#121416', '#313234'];

/** The same as the page, so that bar and page are one. */
export const pageColors: WindowPalette = {
  light: { windowBackground: light, windowSymbolBackground: light, windowSymbolForeground: ink },
  dark: { windowBackground: dark, windowSymbolBackground: dark, windowSymbolForeground: light },
};

/** Runs where `inject` works. */
export async function openSmallWindow(window: SmallWindow): Promise<void> {
  const { areas, main, opens = [], opensEntities, colors } = window;
  const layout = inject(LayoutManagerImpl);
  // A browser's only window has nobody to take apps from.
  const allowed = inject(OpenAppInWindowService, { optional: true });
  inject(TypeRegistryService).addAppType(...(main ? [main] : []), ...opens.map(([type]) => type));
  if (main) allowed?.addAllowedApp(main, 'Center');
  for (const [type, area] of opens) allowed?.addAllowedApp(type, area);
  if (opensEntities) for (const type of registerEntities()) allowed?.addAllowedApp(type, 'Popup');

  if (WindowHelper.titlebarHidden) {
    if (colors) inject(WindowManagementService).setWindowHostColors(colors);
    await layout.addArea(frameOf('WindowBar'));
  }
  for (const area of areas) await layout.addArea(frameOf(area));
  if (main) await layout.openApp('Center', main.name, main);
  layout.markFullyLoaded();
}
