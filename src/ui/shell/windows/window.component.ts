import { Component } from '@angular/core';
import { type AppWindow, WindowHelper } from '../../../foundation/contract/windows';
import { LayoutManagerComponent } from '../layout/layout-manager.component';
import { windowLayouts } from './window-layouts';

/** The layout of this window, set up once by what kind of window it is. */
@Component({
  selector: 'app-window',
  imports: [LayoutManagerComponent],
  template: '<layout-manager />',
})
export class WindowComponent {
  constructor() {
    void windowLayouts[WindowHelper.windowType as AppWindow]?.();
  }
}
