import type { AppType } from '#ui/frame/contract/layout';
import type { TimelineType } from '../contract/open';

/** What a timeline and its menu share; either of them may change it. */
export interface FilterMenuSettings {
  readonly timelineType: TimelineType;
  /** A `TimelineQuickFilter` in its JSON form. */
  readonly filter: Readonly<Record<string, unknown>>;
  /** The one that the user chose by its name. */
  readonly namedFilterName?: string;
  /** Typed for the filter, and not saved yet. */
  readonly typedName?: string;
  /** Something is hidden. */
  readonly filtered: boolean;
}

export const filterMenuApp: AppType<FilterMenuSettings> = {
  name: 'TimelineFilterMenu',
  load: () => import('./filter-menu.component').then((file) => file.TimelineFilterMenuComponent),
};
