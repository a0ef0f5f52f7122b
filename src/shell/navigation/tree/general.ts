import type { PlannedEntry } from './planned-entry';

export const general: PlannedEntry = {
  id: 'navigation.general',
  entries: [
    {
      id: 'app.holidayCollection.list',
      translationKey: 'navigation.billing.holidayCollection',
      iconCssClass: 'icon-calendar',
      opens: 'HolidayCollectionApp',
      right: 'AccessHolidayCollectionPage',
      when: (at) => at.hasMinApiVersion('2.2.79'),
    },
  ],
};
