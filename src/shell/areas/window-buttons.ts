import { Component, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { FullScreenHelper } from '../contract/full-screen';

/** The buttons that the system would draw, in windows whose title bar is ours. */
@Component({
  selector: 'window-buttons',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (ours && host && !fullScreen()) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'window.minimize' | translate"
        (click)="host.minimizeWindow()"
      >
        <i class="icon icon-win-min" aria-hidden="true"></i>
      </button>
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="(maximized?.() ? 'window.restore' : 'window.maximize') | translate"
        (click)="host.toggleMaximizeWindow()"
      >
        <i class="icon icon-win-max" aria-hidden="true"></i>
      </button>
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'window.close' | translate"
        (click)="host.closeWindow()"
      >
        <i class="icon icon-close" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    /* They are for the mouse, however narrow the window is. */
    :host { --gap: 0; --control: 2rem; --icon: 1.125rem; }
  `,
})
export class WindowButtonsComponent {
  protected readonly host = inject(WindowManagementService, { optional: true });
  protected readonly maximized = this.host && dataEventToSignal(this.host.currentWindowMaximizeState);
  /** Then the page stands alone, such as on the wall of a call centre. */
  protected readonly fullScreen = dataEventToSignal(FullScreenHelper.onFullScreenChanged);
  protected readonly ours = WindowHelper.showMinMaxButtons;
}
