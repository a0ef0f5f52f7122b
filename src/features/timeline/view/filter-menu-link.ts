import { effect, inject, signal, untracked } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { type FilterMenuSettings, filterMenuApp } from '../menu/filter-menu';
import { createTimelineSettings } from '../service/timeline-settings';
import type { TimelineModel } from './timeline-model';

/** Gives a timeline its menu: both show the same filter, and either of them changes it for the other. */
export function linkFilterMenu(model: TimelineModel): void {
  const app = inject(AppRef);
  const describe = (): FilterMenuSettings => {
    const filter = model.filter();
    const { namedFilterName } = model.settings();
    const filtered = !!namedFilterName || model.hidesSomething();
    const { timelineType, filter: json } = createTimelineSettings(model.type(), filter);
    return { timelineType, filter: json, filtered, namedFilterName };
  };
  const shared = signal(untracked(describe), {
    equal: (a, b) => JSON.stringify(a) === JSON.stringify(b),
  });
  effect(() => {
    const described = describe();
    shared.update(({ typedName }) => ({ ...described, typedName }));
  });
  effect(() => {
    const { filter, namedFilterName } = shared();
    untracked(() => {
      const own = describe();
      if (JSON.stringify(own.filter) !== JSON.stringify(filter)) {
        model.setFilter(TimelineQuickFilter.fromJson(filter));
      }
      if (own.namedFilterName !== namedFilterName) model.rememberName(namedFilterName);
    });
  });
  app.setMenuInfo(filterMenuApp, shared, { icon: 'Filter' });
}
