import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';
import { ZoomService } from '#ui/frame/contract/zoom';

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
    const { zoomFactor } = inject(ZoomService);
    let isEmpty = true;
    let shown = '';
    const fit = () => {
      // In pixels of the screen.
      const scaled = (length: number) => Math.ceil((length * (zoomFactor.value ?? 100)) / 100);
      const [width, height] = isEmpty ? [0, 0] : [scaled(element.offsetWidth), scaled(element.offsetHeight)];
      if (shown === `${width} ${height}`) return;
      shown = `${width} ${height}`;
      windows.setWindowSize(width, height);
      windows.setIgnoreMouseEvents(isEmpty);
    };
    const observer = new ResizeObserver(([entry]) => {
      // Without the space around the content, which is always there.
      isEmpty = !entry?.contentRect.height;
      fit();
    });
    observer.observe(element);
    const stopZoom = zoomFactor.on(fit);
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
      stopZoom();
    });
  }

  /** A window that could always take the keyboard would do so whenever it appears, in the middle of a word. */
  protected letType(wanted: boolean): void {
    if (wanted || !document.hasFocus()) void this.windows?.setFocusable(wanted);
  }
}
