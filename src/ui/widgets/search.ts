import { Component, type ElementRef, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from './translate';

/** A search field that tells each change of its text. */
@Component({
  selector: 'ui-search',
  imports: [TranslatePipe],
  template: `
    <label class="with-icon search">
      <i class="icon icon-search" aria-hidden="true"></i>
      <input
        #field
        class="input"
        type="search"
        autocomplete="off"
        [attr.aria-label]="placeholder() || ('generic.search.verb' | translate)"
        [placeholder]="placeholder() || ('generic.search.verb' | translate)"
        [attr.aria-busy]="loading()"
        [value]="text()"
        (input)="searchChanged.emit(field.value)"
      />
      @if (loading()) {
        <i class="icon spinner end" aria-hidden="true"></i>
      }
    </label>
  `,
})
export class SearchComponent {
  readonly text = input('');
  readonly placeholder = input('');
  readonly loading = input(false);

  readonly searchChanged = output<string>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  focus(): void {
    const field = this.field().nativeElement;
    field.focus({ preventScroll: true });
    field.select();
  }
}
