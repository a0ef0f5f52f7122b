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
        <span class="spinner end" aria-hidden="true"></span>
      } @else if (text()) {
        <button
          class="btn btn-icon btn-quiet btn-s end"
          type="button"
          [attr.aria-label]="'generic.search.clear' | translate"
          (click)="clear()"
        >
          <i class="icon icon-close" aria-hidden="true"></i>
        </button>
      }
    </label>
  `,
  styles: `
    .input::-webkit-search-cancel-button { display: none; }
  `,
})
export class SearchComponent {
  readonly text = input('');
  readonly placeholder = input('');
  readonly loading = input(false);

  readonly searchChanged = output<string>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected clear(): void {
    this.searchChanged.emit('');
    this.focus();
  }

  focus(): void {
    const field = this.field().nativeElement;
    field.focus({ preventScroll: true });
    field.select();
  }
}
