import { Directive, ElementRef, effect, inject, input, linkedSignal } from '@angular/core';
import { elementSize } from '../shared/element-size';

/**
 * Gets no lower while somebody is at it or its neighbours, so that what stands below stays under their hand. Where the
 * window has no room for that, the field in which they write stays in sight.
 */
@Directive({ selector: '[keepsHeight]', host: { '[style.--kept.px]': 'least() || undefined' } })
export class KeepsHeightDirective {
  readonly keepsHeight = input.required<boolean>();

  private readonly size = elementSize();
  protected readonly least = linkedSignal<{ height: number; keeps: boolean }, number>({
    source: () => ({ height: this.size().height, keeps: this.keepsHeight() }),
    computation: ({ height, keeps }, last) => (keeps ? Math.max(height, last?.value ?? 0) : 0),
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      this.size();
      element.querySelector(':focus')?.scrollIntoView({ block: 'nearest' });
    });
  }
}
