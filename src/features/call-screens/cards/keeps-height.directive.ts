import { Directive, input, linkedSignal } from '@angular/core';
import { elementSize } from '../view/element-size';

/** In pixels; what was open in a card is higher, and would push its neighbours out of sight. */
const highestCard = 320;

/** Gets no lower while somebody is at it or its neighbours, so that what stands below stays under their hand. */
@Directive({ selector: '[keepsHeight]', host: { '[style.min-height.px]': 'least()' } })
export class KeepsHeightDirective {
  readonly keepsHeight = input.required<boolean>();

  private readonly size = elementSize();
  protected readonly least = linkedSignal<{ height: number; keeps: boolean }, number>({
    source: () => ({ height: this.size().height, keeps: this.keepsHeight() }),
    computation: ({ height, keeps }, last) =>
      keeps ? Math.min(highestCard, Math.max(height, last?.value ?? 0)) : 0,
  });
}
