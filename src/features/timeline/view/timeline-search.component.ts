import { Component, computed, inject, input, output } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { NamedFilterChoiceComponent } from './named-filter-choice.component';
import { PartnerButtonsComponent } from './partner-buttons.component';
import { createQuickFilterOptions } from './quick-choices';
import { TimelineModel } from './timeline-model';

/** Says of which day the topmost entries are, and offers to look for others. */
@Component({
  selector: 'timeline-search',
  imports: [
    AppSearchComponent,
    NamedFilterChoiceComponent,
    PartnerButtonsComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    @if (day() !== undefined || !quickFilterOptions().length) {
      <!-- Covers the line of the day itself, which everybody else finds there. -->
      <button type="button" class="day" tabindex="-1" aria-hidden="true" (click)="dayClick.emit()"><span class="cut">{{ day() }}</span></button>
    }
    @if (quickFilterOptions().length && !app.searchActive()) {
      <fieldset class="segments" [attr.aria-label]="'generic.filters' | translate">
        @for (choice of quickFilterOptions(); track choice.label) {
          <button type="button" [attr.aria-pressed]="choice.isChosen" (click)="model.setFilter(choice.choose())">
            {{ choice.label | translate }}
          </button>
        }
      </fieldset>
    }
    <named-filter-choice />
    <div class="push"><partner-buttons /></div>
    <!-- Elsewhere they stand beside the app's name. -->
    @if (app.area() === 'Center' && !app.viewPortInfo().small) {
      <app-search [app]="app" />
      @if (app.menuInfo(); as menu) {
        <button
          #anchor
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="'generic.filters' | translate"
          [attr.aria-expanded]="menu.menuActive()"
          [attr.aria-pressed]="menu.menuFilterActive()"
          (click)="menu.toggle(anchor)"
        >
          <i class="icon icon-filter" aria-hidden="true"></i>
        </button>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-1);
      height: 2.75rem;
      background: var(--surface);
    }
    .day {
      position: static;
      flex: 1;
      min-width: 0;
      padding: 0;
      white-space: nowrap;
      overflow: hidden;
    }
    .segments {
      flex: none;
      font-size: var(--text-caption);
    }
    .segments > button {
      min-height: 1.5rem;
      padding: 0 var(--space-2);
    }
  `,
})
export class TimelineSearchComponent {
  /** Keeps its room while it is empty; absent where there is none. */
  readonly day = input<string>();
  readonly dayClick = output();

  protected readonly app = inject(AppRef);
  protected readonly model = inject(TimelineModel);
  protected readonly quickFilterOptions = computed(() =>
    createQuickFilterOptions(this.model.type(), this.model.filter(), this.model.mayChat()),
  );
}
