import type { WindowColors, WindowPalette } from '../contract/windows';
import { basePalette, mergePalettes } from './colors';
import type { Window } from './window';
import type { WindowList } from './window-list';

/** Colours and zoom, which all windows share and new ones take over. */
export class Appearance {
  private darkMode = false;
  private zoomFactor = 1;

  constructor(private readonly list: WindowList) {}

  setBackgroundColor(dark: boolean): void {
    if (dark === this.darkMode) return;
    this.darkMode = dark;
    for (const window of this.list.allWindows) this.applyColors(window);
  }

  setHostColors(window: Window, colors: WindowPalette): void {
    window.hostColors = colors;
    this.applyColors(window);
  }

  getWindowColors(window?: Window): WindowColors {
    return mergePalettes(this.darkMode, window?.hostColors, basePalette);
  }

  zoomHasChanged(factor: number): void {
    this.zoomFactor = factor;
    for (const window of this.list.allWindows) this.applyZoom(window);
  }

  opened(window: Window): void {
    this.applyColors(window);
    if (this.zoomFactor !== 1) this.applyZoom(window);
  }

  private applyColors(window: Window): void {
    window.setBackgroundColor(this.getWindowColors(window));
  }

  /** Nobody reads the Api window, and the report form is not ours. */
  private applyZoom(window: Window): void {
    if (window.windowType !== 'Api' && window.windowType !== 'ErrorReport') window.applyZoom(this.zoomFactor);
  }
}
