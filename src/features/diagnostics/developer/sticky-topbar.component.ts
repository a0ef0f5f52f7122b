import { Component, ElementRef, inject, input, model, viewChild } from '@angular/core';
import { OptionsSelectComponent } from '#ui/forms/shared/options-select.component';
import type { DropdownOption } from '#ui/frame/contract/popup';
import { GenericSearchComponent } from '#ui/widgets/search';

/** Stays while the rest scrolls. Whoever places nothing at its end gets a search and a filter there. */
@Component({
  selector: 'generic-sticky-topbar',
  imports: [GenericSearchComponent, OptionsSelectComponent],
  host: { class: 'line', tabindex: '-1' },
  template: `
    <ng-content select="[topbar-icons]" />
    <ng-content select="[topbar-title]"><h2 class="title">{{ headerTitle() }}</h2></ng-content>
    <ng-content select="[topbar-right]">
      <options-select mode="multiple" [options]="filterOptions()" [(values)]="filters" />
      <generic-search [searchText]="searchText()" (searchChanged)="searchText.set($event)" />
    </ng-content>
  `,
  styles: `
    :host { position: sticky; top: 0; z-index: 1; height: 56px; background: var(--surface); }
    options { flex: 1 0 8.5rem; }
    generic-search { flex: 0 1 16rem; min-width: 0; }
  `,
})
export class GenericStickyTopbarComponent {
  readonly headerTitle = input('');
  readonly filterOptions = input<readonly DropdownOption<string>[]>([]);
  readonly filters = model<readonly string[]>([]);
  readonly searchText = model('');

  private readonly search = viewChild(GenericSearchComponent);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  focus(preferSearch: boolean): void {
    if (preferSearch) this.search()?.focus();
    else this.element.focus();
  }
}
