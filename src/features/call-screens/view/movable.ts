import { computed, Directive, ElementRef, inject, input, signal } from '@angular/core';

/** In percent of the room that is left, so that a picture at an edge stays there when the window changes. */
export interface ManualPosition {
  readonly left: number;
  readonly top: number;
}

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

const percent = (at: number, room: number) => (room > 0 ? Math.min(100, Math.max(0, (at / room) * 100)) : 0);

export const positionIn = (container: Box, box: Box): ManualPosition => ({
  left: percent(box.left - container.left, container.width - box.width),
  top: percent(box.top - container.top, container.height - box.height),
});

interface Drag {
  readonly x: number;
  readonly y: number;
  readonly box: Box;
}

/** A picture that people push aside when it covers something; it stays where they let it go. */
@Directive({
  selector: '[movable]',
  host: {
    '[style.left.%]': 'position().left',
    '[style.top.%]': 'position().top',
    '[style.translate]': 'translate()',
    '[style.touch-action]': `'none'`,
    '[style.user-select]': `'none'`,
    '[style.cursor]': `'grab'`,
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'end()',
    '(pointercancel)': 'end()',
  },
})
export class MovableDirective {
  readonly start = input<ManualPosition>({ left: 100, top: 100 }, { alias: 'movable' });

  private readonly moved = signal<ManualPosition | undefined>(undefined);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private drag?: Drag;

  protected readonly position = computed(() => this.moved() ?? this.start());
  protected readonly translate = computed(() => `-${this.position().left}% -${this.position().top}%`);

  protected begin(event: PointerEvent): void {
    // The buttons on it are pressed, not pushed.
    if (event.button || (event.target as Element).closest('button')) return;
    event.stopPropagation();
    this.element.setPointerCapture(event.pointerId);
    this.drag = { x: event.clientX, y: event.clientY, box: this.element.getBoundingClientRect() };
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    const container = this.element.offsetParent?.getBoundingClientRect();
    if (!this.drag || !container) return;
    const { x, y, box } = this.drag;
    const { width, height } = box;
    const here = { left: box.left + clientX - x, top: box.top + clientY - y, width, height };
    this.moved.set(positionIn(container, here));
  }

  protected end(): void {
    this.drag = undefined;
  }
}
