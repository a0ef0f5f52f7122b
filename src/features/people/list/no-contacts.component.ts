import { Component, computed, input, output } from '@angular/core';
import type { WholeBinding } from '#features/settings/shared/binding';
import { TranslatePipe } from '#ui/widgets/translate';
import { hidesPersons, type PresenceFilterSettings } from '../contract/filter-settings';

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

  protected readonly isFiltered = computed(() => hidesPersons(this.filter().value()));

  protected showAll(): void {
    void this.filter().update((filter) => ({
      ...filter,
      presenceOnlineFilter: 'All',
      groupFilter: undefined,
    }));
  }
}
