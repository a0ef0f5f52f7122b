import { computed, untracked, type WritableSignal } from '@angular/core';
import type { UserRight } from '#api/messages/roles';
import type { AppType } from '#ui/frame/contract/layout';
import type { AnyEntity, FilterField } from '../contract/entity-screen';
import { isSameValue } from '../state/values';
import type { EntityScreenContext } from './screen-context';

export interface FilterSettings {
  readonly fields: readonly FilterField<AnyEntity>[];
  readonly filter: Readonly<Record<string, unknown>>;
  /** What is left of the filter once its fields are as in the beginning. */
  readonly unfiltered: Readonly<Record<string, unknown>>;
  /** Both mark the button of the menu. */
  readonly filtered: boolean;
  readonly filterCount: number;
}

export const entityFilterApp: AppType<FilterSettings> = {
  name: 'GenericFilterPopupComponent',
  load: () => import('./generic-filter-popup.component').then((file) => file.GenericFilterPopupComponent),
};

/** The filter of a list, as its menu sees and changes it. */
export function filterSettings(context: EntityScreenContext): WritableSignal<FilterSettings> {
  const { filter, hasRight, isLookup, screen } = context;
  const isAllowed = ({ right }: { readonly right?: UserRight }) => !right || hasRight(right);
  const initial: Readonly<Record<string, unknown>> = { ...screen.filter };
  const given: Readonly<Record<string, unknown>> = isLookup ? { ...untracked(filter) } : initial;
  const fields = (screen.filterFields ?? [])
    .filter(isAllowed)
    // What the asking field has narrowed stays so.
    .filter(({ name, type }) => isSameValue(given[name], initial[name], type))
    .map((field) => ({ ...field, options: field.options?.filter(isAllowed) }));
  const settings = computed((): FilterSettings => {
    const current: Readonly<Record<string, unknown>> = { ...filter() };
    const changed = fields.filter(({ name, type }) => !isSameValue(current[name], initial[name], type));
    const unfiltered = { ...current };
    for (const { name } of changed) unfiltered[name] = initial[name];
    return {
      fields,
      filter: current,
      unfiltered,
      filtered: changed.length > 0,
      filterCount: changed.length,
    };
  });
  const set = (next: FilterSettings) => context.setFilter(next.filter);
  return Object.assign(settings, {
    set,
    update: (change: (present: FilterSettings) => FilterSettings) => set(change(settings())),
    asReadonly: () => settings,
  }) as unknown as WritableSignal<FilterSettings>;
}
