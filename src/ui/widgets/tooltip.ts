import {
  createCloseScrollStrategy,
  createFlexibleConnectedPositionStrategy,
  createOverlayRef,
  type OverlayRef,
} from '@angular/cdk/overlay';
import { ComponentPortal } from '@angular/cdk/portal';
import {
  afterRenderEffect,
  Component,
  Directive,
  ElementRef,
  Injector,
  inject,
  input,
  type OnDestroy,
} from '@angular/core';

@Component({ selector: 'ui-tooltip', host: { class: 'ink tooltip' }, template: '{{ text() }}' })
class TooltipComponent {
  readonly text = input('');
}

const above = {
  originX: 'center',
  originY: 'top',
  overlayX: 'center',
  overlayY: 'bottom',
  offsetY: -6,
} as const;
const below = {
  originX: 'center',
  originY: 'bottom',
  overlayX: 'center',
  overlayY: 'top',
  offsetY: 6,
} as const;

/** The only open one in this window. */
let open: TooltipDirective | undefined;

/** Says what a control does, to everybody: for a control without text it is the accessible name too. */
@Directive({
  selector: '[text-tooltip]',
  host: {
    // Where there are tooltips can be shown to somebody who is new here.
    'data-tooltip': '',
    '(pointerenter)': `$event.pointerType === 'mouse' && showSoon()`,
    '(pointerleave)': 'hide()',
    '(pointerdown)': 'hide()',
    '(focus)': 'showForKeyboard()',
    '(blur)': 'hide()',
    '(keydown.escape)': 'hide()',
  },
})
export class TooltipDirective implements OnDestroy {
  readonly text = input.required<string>({ alias: 'text-tooltip' });
  readonly delayMs = input(500, { alias: 'text-tooltip-delay' });

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private timer?: ReturnType<typeof setTimeout>;
  private overlay?: OverlayRef;

  constructor() {
    let before: 'aria-description' | 'aria-label' | undefined;
    afterRenderEffect(() => {
      const { element } = this;
      const text = this.text();
      // A number alone does not say of what.
      const hasName = /\p{L}/u.test(element.textContent) || (before !== 'aria-label' && element.ariaLabel);
      const now = hasName ? 'aria-description' : 'aria-label';
      if (before && before !== now) element.removeAttribute(before);
      before = now;
      element.setAttribute(now, text);
    });
  }

  ngOnDestroy(): void {
    this.hide();
  }

  protected showSoon(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.show(), this.delayMs());
  }

  protected showForKeyboard(): void {
    if (this.element.matches(':focus-visible')) this.show();
  }

  protected hide(): void {
    clearTimeout(this.timer);
    this.overlay?.dispose();
    this.overlay = undefined;
    if (open === this) open = undefined;
  }

  private show(): void {
    if (!this.text() || this.overlay) return;
    open?.hide();
    open = this;
    this.overlay = createOverlayRef(this.injector, {
      positionStrategy: createFlexibleConnectedPositionStrategy(this.injector, this.element)
        .withPositions([above, below])
        .withViewportMargin(8),
      panelClass: 'tooltip-pane',
      scrollStrategy: createCloseScrollStrategy(this.injector),
    });
    this.overlay.attach(new ComponentPortal(TooltipComponent)).setInput('text', this.text());
  }
}
