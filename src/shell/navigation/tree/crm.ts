import type { PlannedEntry } from './planned-entry';

export const crm: PlannedEntry = {
  id: 'navigation.crm',
  entries: [
    {
      id: 'app.category.list',
      iconCssClass: 'icon-list',
      opens: 'CategoryApp',
      right: 'AccessCategoriesPage',
    },
  ],
};
