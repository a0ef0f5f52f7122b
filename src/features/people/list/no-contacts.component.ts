import { Component, computed, inject, input, output } from '@angular/core';
import type { WholeBinding } from '#features/settings/shared/binding';
import { latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { hidesLines, type PresenceFilterSettings } from '../contract/filter-settings';
import { PresenceService } from '../contract/presence';

/** Why a presence list is empty, and the way to somebody. */
@Component({
  selector: 'no-contacts',
  imports: [TranslatePipe],
  host: { class: 'empty', role: 'status' },
  template: `
    @if (searching()) {
      <p class="muted">{{ 'people.list.noMatch' | translate }}</p>
    } @else if (isFiltered()) {
      <p class="muted">{{ 'people.list.filtered' | translate }}</p>
      <button type="button" class="btn" (click)="showAll()">{{ 'people.list.showAll' | translate }}</button>
    } @else {
      <i class="icon icon-persons" aria-hidden="true"></i>
      <h3 class="title">{{ 'people.list.empty' | translate }}</h3>
      <p class="muted">{{ 'people.list.empty.hint' | translate }}</p>
      <button type="button" class="btn btn-solid" (click)="invite.emit()">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'app.presence.buddy.add' | translate }}
      </button>
    }
  `,
})
export class NoContactsComponent {
  readonly searching = input.required<boolean>();
  /** Of the list. */
  readonly filter = input.required<WholeBinding<PresenceFilterSettings>>();
  readonly invite = output();

  private readonly presence = inject(PresenceService);
  private readonly everybody = latestOf(() => this.presence.observePresenceList(0, {}));
  protected readonly isFiltered = computed(() => {
    const { groups = [], presences = [] } = this.everybody() ?? {};
    // Lines stay away by themselves, and nobody is to look for a filter that they never set.
    return presences.length > 0 || (groups.length > 0 && hidesLines(this.filter().value()));
  });

  /** Whoever has lines only wants to see those. */
  protected showAll(): void {
    const hasPersons = !!this.everybody()?.presences.length;
    void this.filter().update((filter) => ({
      ...filter,
      groupFilter: undefined,
      ...(hasPersons
        ? { presenceOnlineFilter: 'All' }
        : { routePresenceFilter: 'All', routeOnlineFilter: 'All' }),
    }));
  }
}
