import { Directive, input, linkedSignal } from '@angular/core';
import { elementSize } from '../view/element-size';

/** Gets no lower while the pointer is at the cards, so that what stands below stays under the hand. */
@Directive({
  selector: '[keepsHeight]',
  host: { '[style.min-height.px]': 'kept().least || null' },
})
export class KeepsHeightDirective {
  readonly keepsHeight = input.required<boolean>();
  /** The user has opened something in it, which grows and shrinks as they use it. */
  readonly free = input(false);

  private readonly size = elementSize();
  protected readonly kept = linkedSignal<
    { readonly height: number; readonly keeps: boolean; readonly free: boolean },
    { readonly height: number; readonly least: number }
  >({
    source: () => ({ height: this.size().height, keeps: this.keepsHeight(), free: this.free() }),
    computation: ({ free, height, keeps }, last) => {
      // What has just closed is still measured.
      if (free || last?.source.free) return { height: 0, least: 0 };
      const least = Math.max(height, last?.value.height ?? 0, last?.value.least ?? 0);
      return { height, least: keeps ? least : 0 };
    },
  });
}
