/*
 * Reports pinch gestures over an element through an output. In the phone shell each directive has
 * a detector of its own, whose area follows the size of the element, and detector and observer end
 * with the directive. Elsewhere the constructor returns at once and the output stays silent.
 */
import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { appBridge } from '../bridge/bridges';
import { NativePinchGestureService, type PinchEvent } from '../services/pinch-gestures';

/**
 * Made once when the module loads and shared by all directives; undefined outside the shell.
 */
const gestures = MobileNativeHelper.mobileNative ? new NativePinchGestureService(appBridge()) : undefined;

/** Tells how far two fingers spread over this element, in phones, where only the app around the page sees them. */
@Directive({ selector: '[pinched]' })
export class PinchDirective {
  readonly pinched = output<PinchEvent>();

  constructor() {
    if (!gestures) return;
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const detector = gestures.newPinchGestureDetector((event) => this.pinched.emit(event));
    const observer = new ResizeObserver(() => {
      const { x, y, width, height } = element.getBoundingClientRect();
      detector.area = { x, y, width, height, zindex: 0 };
    });
    // A ResizeObserver also reports when observing starts, so the detector gets its area without a
    // first resize.
    observer.observe(element);
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
      detector.destroy(detector);
    });
  }
}
