import { Directive, input, linkedSignal } from '@angular/core';
import { elementSize } from '../view/element-size';

/** Gets no lower while somebody is at it or its neighbours, so that what stands below stays under their hand. */
@Directive({ selector: '[keepsHeight]', host: { '[style.--kept.px]': 'least() || undefined' } })
export class KeepsHeightDirective {
  readonly keepsHeight = input.required<boolean>();

  private readonly size = elementSize();
  protected readonly least = linkedSignal<{ height: number; keeps: boolean }, number>({
    source: () => ({ height: this.size().height, keeps: this.keepsHeight() }),
    computation: ({ height, keeps }, last) => (keeps ? Math.max(height, last?.value ?? 0) : 0),
  });
}
