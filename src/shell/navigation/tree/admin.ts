import type { PlannedEntry } from './planned-entry';

export const admin: PlannedEntry = {
  id: 'navigation.admin',
  entries: [
    {
      id: 'app.ParseErrorReportAppComponent',
      iconCssClass: 'icon-search',
      opens: 'ParseErrorReportAppComponent',
      when: (at) => at.development || at.ownServer,
    },
    {
      id: 'app.liveCallStats',
      iconCssClass: 'icon-chart',
      opens: 'LiveCallStatsApp',
      right: 'Administrator',
      when: (at) => at.isEnabled({ name: 'LiveCallStatsApp' }),
    },
  ],
};
