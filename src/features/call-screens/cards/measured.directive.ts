import { Directive, ElementRef, inject } from '@angular/core';
import { elementSize } from '../view/element-size';

/** For whoever arranges an element by its real size. */
@Directive({ selector: '[measured]', exportAs: 'measured' })
export class MeasuredDirective {
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly size = elementSize();
}
