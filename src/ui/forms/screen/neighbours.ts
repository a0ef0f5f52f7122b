import { effect, inject, untracked } from '@angular/core';
import { flattenEntries, NavigationService } from '../../shell/contract/navigation';
import { openDropdown } from '../../shell/shared/dropdown';
import type { EntityScreenContext } from './screen-context';

/** Leads from one of several related lists to the others, where the user may open more than one. */
export function offerNeighbours({ app, screen, words }: EntityScreenContext): void {
  const navigation = inject(NavigationService, { optional: true });
  const { neighbours = [] } = screen;
  if (!navigation || !neighbours.length) return;
  effect(() => {
    const entries = flattenEntries(navigation.tree()).map(({ entry }) => entry);
    const offered = entries.filter(({ id }) => neighbours.includes(id));
    const titleKey = 'list.neighbours';
    const options = offered.map((value) => ({ value, ...value }));
    const click = async ({ currentTarget }: Event) => {
      const name = words.texts.getTranslation(titleKey);
      const choice = await openDropdown(app, currentTarget as HTMLElement, { name, options });
      if (choice?.value) await navigation.openEntry(choice.value);
    };
    const buttons = offered.length > 1 ? [{ iconCssClass: 'icon-link', titleKey, click }] : [];
    untracked(() => app.setAdditionalButtons(buttons));
  });
}
