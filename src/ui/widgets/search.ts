import {
  afterRenderEffect,
  Component,
  type ElementRef,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import type { SearchResults } from '#ui/frame/contract/app-title';
import type { KeyListDirective } from './key-list';
import { TranslatePipe } from './translate';

/** A search field that tells each change of its text. With its results, the keyboard leads from the one to the others. */
@Component({
  selector: 'generic-search',
  imports: [TranslatePipe],
  template: `
    <label class="with-icon search">
      <i class="icon icon-search" aria-hidden="true"></i>
      <input
        #field
        class="input"
        type="search"
        autocomplete="off"
        [attr.aria-label]="placeholderText() || ('generic.search.verb' | translate)"
        [placeholder]="placeholderText() || ('generic.search.verb' | translate)"
        [attr.aria-busy]="loading()"
        [attr.aria-invalid]="invalid() || null"
        [attr.aria-controls]="found()?.id"
        [attr.aria-activedescendant]="found()?.reachedId"
        [value]="searchText()"
        (input)="search(field.value)"
        (keydown.arrowdown)="goToResults($event)"
        (keydown.enter)="hurries.set(!!searchText().trim())"
      />
      @if (loading()) {
        <span class="spinner end" aria-hidden="true"></span>
      } @else if (searchText()) {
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
    @if (results()) {
      <span class="visually-hidden" role="status">
        {{ count() === undefined ? '' : ('people.search.count' | translate: count()) }}
      </span>
    }
  `,
  styles: `
    .input::-webkit-search-cancel-button { display: none; }
  `,
})
export class GenericSearchComponent {
  readonly searchText = input('');
  readonly placeholderText = input('');
  readonly loading = input(false);
  readonly invalid = input(false);
  /** Enter chooses the first of them. */
  readonly results = input<KeyListDirective>();
  /** In place of them, where the arrow keys move through the results while the keyboard stays here. */
  readonly found = input<SearchResults>();

  readonly searchChanged = output<string>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /** Many press Enter before anything is found. */
  protected readonly hurries = signal(false);
  /** For those who can't see how many there are. */
  protected readonly count = signal<number | undefined>(undefined);

  constructor() {
    afterRenderEffect(() => {
      if (!this.hurries() || this.loading()) return;
      this.hurries.set(false);
      untracked(this.results)?.first?.click();
    });
    afterRenderEffect(() => {
      const results = this.searchText().trim() && !this.loading() ? this.results() : undefined;
      results?.count();
      this.count.set(results?.choices.length);
    });
  }

  protected search(text: string): void {
    this.hurries.set(false);
    this.searchChanged.emit(text);
  }

  protected goToResults(event: Event): void {
    const first = this.results()?.first;
    if (!first) return;
    event.preventDefault();
    first.focus();
  }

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
