import { Directive, ElementRef, inject, input, output } from '@angular/core';

const corner = 16;

interface Position {
  readonly left: number;
  readonly top: number;
}
interface Size {
  readonly width: number;
  readonly height: number;
}
interface Drag extends Position, Size {
  readonly x: number;
  readonly y: number;
  readonly resizes: boolean;
}

/** Where it was let go, in percent of its container, and in which quarter; or how large it was made. */
export type DragEnd =
  | { readonly leftPercent: number; readonly topPercent: number; readonly quadrant: string }
  | { readonly widthPercent: number; readonly heightPercent: number };

/** Tells how somebody pushes the element about, or pulls at its lower right corner; it stays where it is. */
@Directive({
  selector: '[draggable-emitter-element]',
  host: {
    '[style.touch-action]': `'none'`,
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end()',
  },
})
export class DraggableEmitterDirective {
  /** Says nothing in percent. */
  readonly keepAbsoluteUnits = input(false);
  readonly onMovementBegin = output<Position>();
  readonly onPositionChanged = output<Position>();
  readonly onSizeChanged = output<Size>();
  readonly onMovementEnd = output<DragEnd>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private drag?: Drag;
  private last: Position & Size = { left: 0, top: 0, width: 0, height: 0 };

  resetPosition(): void {
    this.onPositionChanged.emit({ left: 0, top: 0 });
  }

  protected begin(event: PointerEvent): void {
    const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = this.element;
    const { clientX: x, clientY: y } = event;
    const box = this.element.getBoundingClientRect();
    const resizes = box.right - x < corner && box.bottom - y < corner;
    this.element.setPointerCapture(event.pointerId);
    this.last = { left, top, width, height };
    this.drag = { ...this.last, x, y, resizes };
    if (!resizes) this.onMovementBegin.emit({ left, top });
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    if (!this.drag) return;
    const { x, y, left, top, width, height, resizes } = this.drag;
    const [right, down] = [clientX - x, clientY - y];
    const change = resizes
      ? { width: width + right, height: height + down }
      : { left: left + right, top: top + down };
    this.last = { ...this.last, ...change };
    if (resizes) this.onSizeChanged.emit(this.last);
    else this.onPositionChanged.emit(this.last);
  }

  protected end(): void {
    const { drag, last } = this;
    this.drag = undefined;
    const container = this.element.offsetParent;
    if (!drag || !container || this.keepAbsoluteUnits()) return;
    const [widthPercent, heightPercent] = percentOf(container, last.width, last.height);
    if (drag.resizes) {
      this.onMovementEnd.emit({ widthPercent, heightPercent });
      return;
    }
    const [leftPercent, topPercent] = percentOf(container, last.left, last.top);
    const vertical = topPercent + heightPercent / 2 < 50 ? 'top' : 'bottom';
    const horizontal = leftPercent + widthPercent / 2 < 50 ? 'left' : 'right';
    this.onMovementEnd.emit({ leftPercent, topPercent, quadrant: `${vertical}-${horizontal}` });
  }
}

const percentOf = ({ clientWidth, clientHeight }: Element, across: number, down: number) =>
  [(across / clientWidth) * 100, (down / clientHeight) * 100] as const;

/** Goes where it is pushed, and keeps its place in its container. */
@Directive({
  selector: '[draggable-element]',
  hostDirectives: [
    {
      directive: DraggableEmitterDirective,
      inputs: ['keepAbsoluteUnits'],
      outputs: ['onPositionChanged', 'onSizeChanged', 'onMovementEnd'],
    },
  ],
})
export class DraggableDirective {
  constructor() {
    const { style } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const drag = inject(DraggableEmitterDirective);
    drag.onPositionChanged.subscribe(({ left, top }) =>
      Object.assign(style, { left: `${left}px`, top: `${top}px` }),
    );
    drag.onSizeChanged.subscribe(({ width, height }) =>
      Object.assign(style, { width: `${width}px`, height: `${height}px` }),
    );
    drag.onMovementEnd.subscribe((end) =>
      Object.assign(
        style,
        'leftPercent' in end
          ? { left: `${end.leftPercent}%`, top: `${end.topPercent}%` }
          : { width: `${end.widthPercent}%`, height: `${end.heightPercent}%` },
      ),
    );
  }
}
