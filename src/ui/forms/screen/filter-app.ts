import { computed, type WritableSignal } from '@angular/core';
import { EqualityHelper } from '../../../foundation/contract/equality';
import type { AppType } from '../../shell/contract/layout';
import type { AnyEntity, FilterField } from '../contract/entity-screen';
import type { EntityScreenContext } from './screen-context';

export interface FilterSettings {
  readonly fields: readonly FilterField<AnyEntity>[];
  readonly filter: Readonly<Record<string, unknown>>;
  /** Marks the button of the menu. */
  readonly filtered: boolean;
}

export const entityFilterApp: AppType<FilterSettings> = {
  name: 'GenericFilterPopupComponent',
  load: () => import('./entity-filter.component').then((file) => file.EntityFilterComponent),
};

/** The filter of a list, as its menu sees and changes it. */
export function filterSettings({
  app,
  filter,
  hasRight,
  screen,
}: EntityScreenContext): WritableSignal<FilterSettings> {
  const fields = (screen.filterFields ?? []).filter(({ right }) => !right || hasRight(right));
  const initial = screen.filter ?? {};
  const settings = computed(
    (): FilterSettings => ({
      fields,
      filter: { ...filter() },
      filtered: !EqualityHelper.equals(filter(), initial),
    }),
  );
  const set = (next: FilterSettings) => {
    if (EqualityHelper.equals(next.filter, filter())) return;
    app.appSettings.update((present) => ({
      ...present,
      filter: next.filter,
      listDetailSettings: { ...present.listDetailSettings, currentPage: 1 },
    }));
  };
  return Object.assign(settings, {
    set,
    update: (change: (present: FilterSettings) => FilterSettings) => set(change(settings())),
    asReadonly: () => settings,
  }) as unknown as WritableSignal<FilterSettings>;
}
