import type { PlannedEntry } from './planned-entry';

export const crm: PlannedEntry = {
  id: 'navigation.crm',
  entries: [
    {
      id: 'app.category.list',
      iconCssClass: 'icon-category',
      opens: 'CategoryApp',
      right: 'AccessCategoriesPage',
    },
  ],
};
