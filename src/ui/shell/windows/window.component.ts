import { Component, ViewEncapsulation } from '@angular/core';
import { type AppWindow, WindowHelper } from '../../../foundation/contract/windows';
import { ErrorReportIndicatorComponent } from '../../diagnostics/shared/error-indicator.component';
import { LayoutManagerComponent } from '../layout/layout-manager.component';
import { ScreenReaderLiveAreaComponent } from './live-area.component';
import { windowLayouts } from './window-layouts';

/** The layout of this window, set up once by what kind of window it is. */
@Component({
  selector: 'app-window',
  imports: [ErrorReportIndicatorComponent, LayoutManagerComponent, ScreenReaderLiveAreaComponent],
  template: '<layout-manager /><screen-reader-live-area /><error-report />',
  encapsulation: ViewEncapsulation.None,
  styles: `
    @media print {
      .no-print { display: none !important; }
      /* On paper, an app is as long as it needs to be. */
      layout-manager .app {
        position: static !important;
        height: auto !important;
        overflow: visible !important;
      }
    }
  `,
})
export class WindowComponent {
  /** Everything is in its place. */
  readonly opened = Promise.resolve(windowLayouts[WindowHelper.windowType as AppWindow]?.());
}
