import { Component, computed, inject } from '@angular/core';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { isEdited, TimelineCallsFilterService, withNamedFilter } from '../filter/named-filters';
import { TimelineModel } from './timeline-model';

/** Chooses among the filters to which the user has given names; absent while there are none. */
@Component({
  selector: 'named-filter-choice',
  imports: [TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @if (offered()) {
      <span class="select" style="flex: 0 1 auto; min-width: 0">
        <select
          #chosen
          class="input"
          [attr.aria-label]="'timeline.search.selectNamedFilter' | translate"
          (change)="choose(chosen.selectedIndex)"
        >
          <option [selected]="!name()">
            {{ (name() ? 'timeline.search.selectNamedFilter.remove' : 'timeline.search.selectNamedFilter') | translate }}
          </option>
          @for (filter of filters(); track filter.name) {
            <option [selected]="filter.name === name()">
              {{ filter.name }}{{ filter.name === name() && edited() ? ' *' : '' }}
            </option>
          }
        </select>
        <i class="icon icon-chevron-down" aria-hidden="true"></i>
      </span>
    }
  `,
})
export class NamedFilterChoiceComponent {
  private readonly model = inject(TimelineModel);
  private readonly rights = inject(RightsService);
  private readonly service = inject(TimelineCallsFilterService, { optional: true });
  private readonly stored = this.service?.onFilters && dataEventToSignal(this.service.onFilters);

  protected readonly filters = computed(() => this.stored?.() ?? []);
  protected readonly offered = computed(() => this.model.type() !== 'Room' && this.filters().length > 0);
  protected readonly name = computed(() => this.model.settings().namedFilterName);
  protected readonly edited = computed(() => {
    const chosen = this.filters().find(({ name }) => name === this.name());
    return isEdited(this.model.filter(), chosen);
  });

  protected choose(index: number): void {
    // The first one stands for none.
    const chosen = this.filters()[index - 1];
    this.model.setFilter(withNamedFilter(this.model.filter(), chosen, this.rights));
    this.model.rememberName(chosen?.name);
  }
}
