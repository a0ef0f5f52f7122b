import { Component, inject, ViewEncapsulation } from '@angular/core';
import { ErrorReportIndicatorComponent } from '#features/diagnostics/shared/error-report-indicator.component';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { isGuest } from '../contract/guest';
import { LayoutManagerComponent } from '../layout/layout-manager.component';
import { ConnectionLostSignComponent } from '../overlay/connection-lost-sign.component';
import { OverlayState } from '../overlay/overlay-state';
import { ScreenReaderLiveAreaComponent } from './screen-reader-live-area.component';
import { askBeforeLeaving } from './unsaved-input';
import { windowLayouts } from './window-layouts';

/** The layout of this window, set up once by what kind of window it is. */
@Component({
  selector: 'app-window',
  imports: [
    ConnectionLostSignComponent,
    ErrorReportIndicatorComponent,
    LayoutManagerComponent,
    ScreenReaderLiveAreaComponent,
  ],
  template: `
    <layout-manager /><screen-reader-live-area /><error-report-indicator />
    @if (connection.pendingConnectionDowngrade() && !isNotificationWindow) { <connection-lost-sign [isGuest]="isGuest" /> }
  `,
  encapsulation: ViewEncapsulation.None,
  styles: `
    @media print {
      /* Only what stands in the middle is for paper; the frames around it would cover each page. */
      :is(.no-print, layout-manager > :not(.app[data-area=Center])) { display: none !important; }
      layout-manager .app {
        position: static !important;
        width: auto !important;
        height: auto !important;
        overflow: visible !important;
        /* It has the keyboard, which is no matter on paper. */
        outline: none !important;
        /* Else a switch would look the same whether it is on or off. */
        print-color-adjust: exact;
      }
      /* Nobody can open them there. */
      details::details-content { content-visibility: visible; }
    }
  `,
})
export class WindowComponent {
  protected readonly connection = inject(OverlayState);
  /** Nobody can tell any more once the line is lost. */
  protected readonly isGuest = isGuest();
  /** It is only as large as its cards. */
  protected readonly isNotificationWindow = WindowHelper.inWindow('Notification');

  constructor() {
    askBeforeLeaving();
  }

  /** Everything is in its place. */
  readonly opened = Promise.resolve(windowLayouts[WindowHelper.windowType as AppWindow]?.());
}
