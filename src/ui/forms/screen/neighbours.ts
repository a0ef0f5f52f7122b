import { effect, inject, untracked } from '@angular/core';
import { flattenEntries, NavigationService } from '#ui/frame/contract/navigation';
import { openDropdown } from '#ui/frame/shared/dropdown';
import type { EntityScreenContext } from './screen-context';

/** Leads from one of several related lists to the others that the user may open. */
export function offerNeighbours({ app, screen, type, words }: EntityScreenContext): void {
  const navigation = inject(NavigationService, { optional: true });
  const { neighbours = [] } = screen;
  if (!navigation || !neighbours.length) return;
  effect(() => {
    const entries = flattenEntries(navigation.tree()).map(({ entry }) => entry);
    const offered = entries.filter((entry) => neighbours.includes(entry.id) && entry.app?.type !== type);
    const titleKey = 'list.neighbours';
    const options = offered.map((value) => ({
      value,
      labelKey: value.translationKey,
      iconCssClass: value.iconCssClass,
    }));
    const click = async ({ currentTarget }: Event) => {
      const name = words.texts.getTranslation(titleKey);
      const choice = await openDropdown(app, currentTarget as HTMLElement, { name, options });
      if (choice?.value) await navigation.openEntry(choice.value);
    };
    const buttons = offered.length ? [{ iconCssClass: 'icon-link', titleKey, click }] : [];
    untracked(() => app.setAdditionalButtons(buttons));
  });
}
