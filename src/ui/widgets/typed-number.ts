import { Directive, ElementRef, effect, inject, input } from '@angular/core';

/** The number in a field that is stored with each key; what somebody types stays as it is until another one is stored. */
@Directive({ selector: 'input[typed-number]' })
export class TypedNumberDirective {
  readonly number = input.required<number>({ alias: 'typed-number' });

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    effect(() => {
      const number = this.number();
      if ((field.valueAsNumber || 0) !== number) field.value = String(number || '');
    });
  }
}
