import { Directive, ElementRef, inject, input, output } from '@angular/core';

const corner = 16;

interface Drag {
  readonly x: number;
  readonly y: number;
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
  readonly resizes: boolean;
}

/** Can be pushed about, and made larger at its lower right corner. Lets go in percent of its container. */
@Directive({
  selector: '[draggable-element]',
  host: {
    '[style.touch-action]': `'none'`,
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end()',
  },
})
export class DraggableDirective {
  /** Stays in pixels after letting go. */
  readonly keepAbsoluteUnits = input(false);
  /** Says where it is, and at the end in which quarter. */
  readonly moved = output<string>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private drag?: Drag;

  protected begin(event: PointerEvent): void {
    const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = this.element;
    const { clientX: x, clientY: y } = event;
    const box = this.element.getBoundingClientRect();
    const resizes = box.right - x < corner && box.bottom - y < corner;
    this.element.setPointerCapture(event.pointerId);
    this.drag = { x, y, left, top, width, height, resizes };
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    if (!this.drag) return;
    const { x, y, left, top, width, height, resizes } = this.drag;
    const [right, down] = [clientX - x, clientY - y];
    if (resizes) this.show({ width: `${width + right}px`, height: `${height + down}px` });
    else this.show({ left: `${left + right}px`, top: `${top + down}px` });
  }

  protected end(): void {
    const { drag, element } = this;
    this.drag = undefined;
    const container = element.offsetParent;
    if (!drag || !container || this.keepAbsoluteUnits()) return;
    const { clientWidth, clientHeight } = container;
    const percent = (part: number, whole: number) => `${(part / whole) * 100}%`;
    const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = element;
    if (drag.resizes) {
      this.show({ width: percent(offsetWidth, clientWidth), height: percent(offsetHeight, clientHeight) });
      return;
    }
    this.show({ left: percent(offsetLeft, clientWidth), top: percent(offsetTop, clientHeight) });
    const vertical = offsetTop + offsetHeight / 2 < clientHeight / 2 ? 'top' : 'bottom';
    const horizontal = offsetLeft + offsetWidth / 2 < clientWidth / 2 ? 'left' : 'right';
    this.moved.emit(`${vertical}-${horizontal}`);
  }

  private show(style: Record<string, string>): void {
    Object.assign(this.element.style, style);
    this.moved.emit(Object.entries(style).flat().join(' '));
  }
}
