import { controls } from '#ui/frame/shared/controls';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { takePress } from '#ui/widgets/presses';
import type { PopupTracking } from './tracking';

const hasMenu = () => !!document.querySelector('.cdk-overlay-container [role="menu"]');

/**
 * A finger that closes a menu or a popup does nothing else: it neither calls whoever stands there, nor takes the keyboard
 * from where somebody writes. Calls can't wait for a second touch.
 */
export class ClosingTouches {
  private isTouch = false;
  private hadMenu = false;
  /** In which somebody was writing when they opened a menu. */
  private field: HTMLElement | undefined;

  constructor(private readonly popups: PopupTracking) {}

  begin({ pointerType }: PointerEvent): void {
    this.isTouch = pointerType === 'touch';
    this.hadMenu = hasMenu();
    const { activeElement } = document;
    if (!this.hadMenu) this.field = FocusHelper.isTextField(activeElement) ? activeElement : undefined;
  }

  keepKeyboard(event: Event): void {
    const isOutside = this.hadMenu || this.popups.areBeside(event.target as Element);
    if (this.isTouch && isOutside && !FocusHelper.isTextField(event.target)) event.preventDefault();
  }

  end(event: Event, hasClosedPopup: boolean): void {
    const hasClosed = hasClosedPopup || (this.hadMenu && !hasMenu());
    // Keys and forms click as well, and touch nothing.
    if (
      !(event as MouseEvent).detail ||
      !this.isTouch ||
      !hasClosed ||
      (event.target as Element).closest('[data-stays-in-sight]')
    )
      return;
    takePress(event, (event.target as Element).closest(controls), undefined, 'it has closed a menu or popup');
    if (!hasClosedPopup) this.field?.focus({ preventScroll: true });
  }
}
