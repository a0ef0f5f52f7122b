import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import {
  isEdited,
  type NamedCallsFilter,
  TimelineCallsFilterService,
  withNamedFilter,
} from '../filter/named-filters';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { TimelineFilter } from '../filter/timeline-filter';
import { usualCallsOf } from '../filter/usual-calls';
import type { FilterMenuSettings } from './filter-menu';

const outcomeMsecs = 2500;

/** Filters that the user has given a name, to have them again with one choice. */
@Component({
  selector: 'timeline-named-filters',
  imports: [TranslatePipe],
  templateUrl: './named-filters.component.html',
  styles: `
    :host { display: grid; gap: var(--space-2); padding-top: var(--space-3); }
    .line { flex-wrap: wrap; }
    input { flex: 1; min-width: 8rem; }
  `,
})
export class NamedFiltersComponent {
  readonly filter = input.required<TimelineQuickFilter>();

  private readonly app = inject<AppRef<FilterMenuSettings>>(AppRef);
  private readonly service = inject(TimelineCallsFilterService);
  private readonly rights = inject(RightsService);
  protected readonly request = injectRequest();
  private readonly stored = this.service.onFilters && dataEventToSignal(this.service.onFilters);

  protected readonly filters = computed(() => this.stored?.() ?? []);
  protected readonly enabled = !!this.stored;
  protected readonly chosen = computed(() =>
    this.filters().find(({ name }) => name === this.app.appSettings().namedFilterName),
  );
  protected readonly edited = computed(() => isEdited(this.filter(), this.chosen()));
  /** Everything else would come back as it is without a name. */
  protected readonly keepsSomething = computed(() => {
    const usual = { name: '', filter: usualCallsOf(this.filter(), this.rights), searchTerm: '' };
    return isEdited(this.filter(), usual);
  });
  protected readonly choosesKinds = computed(
    () => this.app.appSettings().timelineType !== 'Calls' && !this.filter().allSelected,
  );
  protected readonly name = computed(() => this.app.appSettings().typedName ?? this.chosen()?.name ?? '');
  protected readonly confirming = signal(false);
  /** True for a moment. */
  protected readonly saved = signal(false);
  private forgetSaved = () => {};
  protected readonly isTaken = computed(() => this.filters().some(({ name }) => name === this.name().trim()));

  constructor() {
    inject(DestroyRef).onDestroy(() => this.forgetSaved());
  }

  protected choose(index: number): void {
    // The first one stands for none.
    this.use(this.filters()[index - 1]);
  }

  protected revertNamedFilter(): void {
    this.use(this.chosen());
  }

  protected saveNamedFilter(oldName: string | undefined): void {
    const name = this.name().trim();
    const { callsFilter = new TimelineFilter(), searchTerm } = this.filter();
    void this.request.run(async () => {
      await this.service.save(name, oldName, callsFilter, searchTerm);
      this.remember(name);
      this.showSaved();
    }, 'timeline.menu.fail.save');
  }

  protected deleteNamedFilter(): void {
    this.confirming.set(false);
    const { name } = this.chosen()!;
    void this.request.run(async () => {
      await this.service.delete(name);
      this.remember(undefined);
    }, 'timeline.menu.fail.delete');
  }

  /** Is there again when the menu was closed meanwhile. */
  protected type(typedName: string): void {
    this.app.appSettings.update((settings) => ({ ...settings, typedName }));
  }

  private use(chosen: NamedCallsFilter | undefined): void {
    const filter = withNamedFilter(this.filter(), chosen, this.rights);
    this.app.appSettings.update((settings) => ({
      ...settings,
      typedName: undefined,
      filter: filter.toJson(),
      namedFilterName: chosen?.name,
    }));
  }

  private remember(namedFilterName: string | undefined): void {
    this.app.appSettings.update((settings) => ({ ...settings, typedName: undefined, namedFilterName }));
  }

  private showSaved(): void {
    this.saved.set(true);
    this.forgetSaved();
    this.forgetSaved = systemClock.after(outcomeMsecs, () => this.saved.set(false));
  }
}
