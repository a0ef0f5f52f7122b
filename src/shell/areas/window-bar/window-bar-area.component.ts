import { Component, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { LayoutManager } from '#ui/frame/contract/layout';
import { WindowButtonsComponent } from '../window-buttons';

/** The title bar of a window that has none from the system; in a phone shell, what lies below its status line. */
@Component({
  selector: 'window-bar-area',
  imports: [WindowButtonsComponent],
  host: { class: 'line windowDrag', '[class.ink]': 'isInk', '(click)': 'scrollUp()' },
  template: '<window-buttons class="push" />',
})
export class WindowBarAreaComponent {
  /** These windows begin with a list instead of a bar. */
  protected readonly isInk = !WindowHelper.inWindow('Presence', 'CcDashboard');
  private readonly layout = inject(LayoutManager);

  /** iOS does it by itself. */
  protected scrollUp(): void {
    if (MobileNativeHelper.nativeAndroid) this.layout.scrollToTop();
  }
}
