import { LiveCallStatsClientService } from '#api/clients/entities';
import type { Data } from '#api/contract/messages';
import { LiveCallStats, LiveCallStatsRequest } from '#api/messages/call-statistics';
import { DateHelper } from '#foundation/contract/dates';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, key } from '#ui/forms/contract/fields';
import { LiveCallHistoryChartsComponent } from './history-charts.component';
import { LiveCallChartsComponent } from './record-charts.component';
import { type Count, ended, quality, shareOf } from './shares';

/** Of columns with a long heading. */
const widths: Partial<Record<Count, number>> = {
  accepted: 116,
  hungUp: 96,
  rejected: 108,
  answeringMachine: 152,
  failed: 136,
};

const count = FieldTypes.IntNotNull({ min: 0 });

const liveCallStatsFields = describeFields(
  LiveCallStats,
  { list: 'ApiList' },
  {
    id: key,
    timestamp: FieldTypes.DateTimeNotNull,
    accepted: count,
    hungUp: count,
    rejected: count,
    answeringMachine: count,
    failed: count,
    other: count,
    open: count,
    excellent: count,
    good: count,
    poor: count,
    noAudio: count,
    noStats: count,
  },
  { orderFields: ['timestamp', ...ended, 'open', ...quality] },
);

/** How the calls of the whole server went, moment by moment. */
export const liveCallStatsScreen = entityScreen({
  entityName: 'LiveCallStats',
  iconCssClass: 'icon-chart',
  titleKey: 'app.liveCallStats',
  service: LiveCallStatsClientService,
  fields: liveCallStatsFields,
  aboveList: LiveCallHistoryChartsComponent,
  columns: [
    { field: 'timestamp', width: 140 },
    { field: 'open', width: 84, onlyInTable: true },
    ...[...ended, ...quality].map((name) => ({
      field: name,
      value: (row: Data<LiveCallStats>) => shareOf(row, name),
      alignRight: true,
      width: widths[name] ?? 84,
      onlyInTable: true,
    })),
  ],
  request: () => LiveCallStatsRequest.of({}),
  titleOf: ({ timestamp }) => DateHelper.formatDateTime(timestamp),
  form: [
    { fields: [LiveCallChartsComponent] },
    { titleKey: 'liveCallStats.ended', fields: [...ended] },
    { titleKey: 'liveCallStats.quality', fields: [...quality] },
    { titleKey: 'liveCallStats.now', fields: ['open'] },
  ],
});
