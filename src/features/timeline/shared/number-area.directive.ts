import { Directive, ElementRef, inject, input } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { AreaResolverService } from '../numbers/area-resolver';

const log = getLogger('NumberArea');

/** Tells whoever points at a telephone number where it belongs. */
@Directive({
  selector: '[phone-number-location-tooltip]',
  host: { '(pointerenter)': 'look()', '(focus)': 'look()' },
})
export class NumberAreaDirective {
  readonly number = input.required<string | undefined>({ alias: 'phone-number-location-tooltip' });

  private readonly areas = inject(AreaResolverService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected async look(): Promise<void> {
    const number = this.number();
    if (!number) return;
    try {
      const { areas = [], country } = (await this.areas.resolveFromNumber(number)) ?? {};
      this.element.title = [number, [...areas, country].filter(Boolean).join(', ')]
        .filter(Boolean)
        .join('\n');
    } catch (error) {
      log.reason('Where a number belongs', error)();
    }
  }
}
