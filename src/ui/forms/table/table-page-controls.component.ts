import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { getUsedLocale } from '#foundation/i18n/locale';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** Says which part of a list is shown, and leads to the others. */
@Component({
  selector: 'c-table-page-controls',
  imports: [NgTemplateOutlet, TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    <span class="muted num range">{{ 'list.range' | translate: range() }}</span>
    <span class="line grow" [class.has-ways]="pageCount() > 1"><ng-content /></span>
    @if (pageSize() && totalResults() > sizes[0]!) {
      <span class="select">
        <select
          #size
          class="input"
          [attr.aria-label]="'list.pageSize' | translate"
          (change)="onPageSizeChanged.emit(+size.value)"
        >
          @for (each of offeredSizes(); track each) {
            <option [value]="each" [selected]="each === pageSize()">{{ 'list.pageSize.rows' | translate: each }}</option>
          }
        </select>
        <i class="icon icon-chevron-down" aria-hidden="true"></i>
      </span>
    }
    @if (pageCount() > 1) {
      <ng-container [ngTemplateOutlet]="ways" [ngTemplateOutletContext]="{ $implicit: back() }" />
      <input
        #page
        class="input num"
        inputmode="numeric"
        [attr.aria-label]="'list.page' | translate"
        [value]="currentPage()"
        (input)="go(page)"
        (blur)="page.value = '' + currentPage()"
      />
      <ng-container [ngTemplateOutlet]="ways" [ngTemplateOutletContext]="{ $implicit: forth() }" />
    }
    <ng-template #ways let-ways>
      @for (way of ways; track way.key) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [class.far]="way.isFar"
          [attr.aria-disabled]="leadsTo(way.page) ? null : true"
          [text-tooltip]="'list.page.' + way.key | translate"
          (click)="leadsTo(way.page) && onCurrentPageChanged.emit(way.page)"
        >
          <i [class]="'icon icon-' + way.icon" aria-hidden="true"></i>
        </button>
      }
    </ng-template>
  `,
  styles: `
    :host {
      flex-wrap: wrap;
      padding: var(--space-2) var(--space-4);
      border-top: 1px solid var(--border);
      container-type: inline-size;
    }
    /* The field for the page leads there as well. */
    @container (width < 38rem) { .far { display: none; } }
    @container (width < 34rem) { .select { display: none; } }
    @container (width < 26rem) { input { display: none; } }
    @container (width < 24rem) {
      .has-ways:has(> :not(.btn-icon)) { order: 1; flex-basis: 100%; }
      .range:has(+ .has-ways) { flex: 1; }
    }
    input { width: 3rem; text-align: center; }
    .grow { flex-wrap: wrap; }
    .btn-icon + .btn-icon { margin-left: calc(-1 * var(--gap)); }
  `,
})
export class TablePageControlsComponent {
  readonly firstResult = input(0);
  readonly count = input.required<number>();
  readonly totalResults = input.required<number>();
  readonly currentPage = input.required<number>();
  readonly pageCount = input.required<number>();
  /** Without it, the size of a page is not for the user to choose. */
  readonly pageSize = input<number>();
  readonly onCurrentPageChanged = output<number>();
  readonly onPageSizeChanged = output<number>();

  protected readonly sizes = [15, 30, 50, 100, 200];
  /** A list may begin with a size of its own. */
  protected readonly offeredSizes = computed(() =>
    [...new Set([...this.sizes, this.pageSize() ?? 0])].filter(Boolean).sort((a, b) => a - b),
  );

  /** The button of the last page keeps the keyboard when there is no other to go to. */
  protected leadsTo(page: number): boolean {
    return page !== this.currentPage() && page >= 1 && page <= this.pageCount();
  }

  protected readonly back = computed(() => [
    { key: 'first', icon: 'first', page: 1, isFar: true },
    { key: 'previous', icon: 'chevron-left', page: this.currentPage() - 1 },
  ]);
  protected readonly forth = computed(() => [
    { key: 'next', icon: 'chevron-right', page: this.currentPage() + 1 },
    { key: 'last', icon: 'last', page: this.pageCount(), isFar: true },
  ]);

  protected readonly range = computed(() => {
    const { format } = new Intl.NumberFormat(getUsedLocale());
    const [first, count] = [this.firstResult(), this.count()];
    return [count && first + 1, first + count, this.totalResults()].map(format);
  });

  /** Follows what is typed, as far as there are pages. */
  protected go(field: HTMLInputElement): void {
    const typed = Number.parseInt(field.value, 10);
    if (typed === 0) return;
    const page = typed > 0 ? Math.min(typed, this.pageCount()) : 1;
    if (page !== typed) {
      field.value = String(page);
      // The next digit takes its place.
      field.select();
    }
    if (page !== this.currentPage()) this.onCurrentPageChanged.emit(page);
  }
}
