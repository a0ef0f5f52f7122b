import type { PlannedEntry } from './planned-entry';

export const admin: PlannedEntry = {
  id: 'navigation.admin',
  entries: [
    {
      id: 'app.liveCallStats',
      iconCssClass: 'icon-chart',
      opens: 'LiveCallStatsApp',
      right: 'Administrator',
      when: (at) => at.isEnabled({ name: 'LiveCallStatsApp' }),
    },
  ],
};
