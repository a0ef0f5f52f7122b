import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';

/** Makes the notification window as large as this element, and takes it away while there is nothing to see. */
@Directive({
  selector: '[fitWindow]',
  host: {
    '(pointerenter)': 'letType(true)',
    '(pointerleave)': 'letType(false)',
    '(focusout)': 'letType(false)',
  },
})
export class FitWindowDirective {
  private readonly windows = WindowHelper.inWindow('Notification')
    ? inject(WindowManagementService)
    : undefined;

  constructor() {
    const { windows } = this;
    if (!windows) return;
    // What lies below shows between the cards.
    document.body.style.background = 'none';
    const element: HTMLElement = inject(ElementRef).nativeElement;
    let shown = '';
    const observer = new ResizeObserver(([entry]) => {
      // Without the space around the content, which is always there.
      const isEmpty = !entry?.contentRect.height;
      const size = isEmpty ? ([0, 0] as const) : ([element.offsetWidth, element.offsetHeight] as const);
      if (shown === size.join()) return;
      shown = size.join();
      windows.setWindowSize(...size);
      windows.setIgnoreMouseEvents(isEmpty);
    });
    observer.observe(element);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  /** A window that could always take the keyboard would do so whenever it appears, in the middle of a word. */
  protected letType(wanted: boolean): void {
    if (wanted || !document.hasFocus()) void this.windows?.setFocusable(wanted);
  }
}
