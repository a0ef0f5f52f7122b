import { Component, computed, input, output } from '@angular/core';
import { getUsedLocale } from '../../../foundation/i18n/locale';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';

/** Says which part of a list is shown, and leads to the others. */
@Component({
  selector: 'page-controls',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    <span class="muted num">{{ 'list.range' | translate: range() }}</span>
    <span class="grow"><ng-content /></span>
    @if (pageCount() > 1) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [disabled]="currentPage() <= 1"
        [text-tooltip]="'list.page.previous' | translate"
        (click)="pageChange.emit(currentPage() - 1)"
      >
        <i class="icon icon-chevron-left" aria-hidden="true"></i>
      </button>
      <input
        #page
        class="input num"
        inputmode="numeric"
        [attr.aria-label]="'list.page' | translate"
        [value]="currentPage()"
        (change)="go(page)"
      />
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [disabled]="currentPage() >= pageCount()"
        [text-tooltip]="'list.page.next' | translate"
        (click)="pageChange.emit(currentPage() + 1)"
      >
        <i class="icon icon-chevron-right" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    :host { padding: var(--space-2) var(--space-4); border-top: 1px solid var(--border); }
    .input { width: 3rem; text-align: center; }
  `,
})
export class PageControlsComponent {
  readonly firstResult = input(0);
  readonly count = input.required<number>();
  readonly totalResults = input.required<number>();
  readonly currentPage = input.required<number>();
  readonly pageCount = input.required<number>();
  readonly pageChange = output<number>();

  protected readonly range = computed(() => {
    const { format } = new Intl.NumberFormat(getUsedLocale());
    const [first, count] = [this.firstResult(), this.count()];
    return [count && first + 1, first + count, this.totalResults()].map(format);
  });

  protected go(field: HTMLInputElement): void {
    const page = Math.max(
      1,
      Math.min(Number.parseInt(field.value, 10) || this.currentPage(), this.pageCount()),
    );
    field.value = String(page);
    if (page !== this.currentPage()) this.pageChange.emit(page);
  }
}
