import type { CcConfigItem } from '../model/items';

export type ChosenKind = 'Route' | 'Group' | 'Contact';

type FieldOf<Item extends CcConfigItem, Value> = {
  [Name in keyof Item]: Item[Name] extends Value ? Name : never;
}[keyof Item] &
  string;

interface NumberField<Name extends string> {
  readonly name: Name;
  /** Entered in seconds, kept in milliseconds. */
  readonly factor?: 1000;
  readonly unit?: 's' | '%';
}

interface ItemFields<Item extends CcConfigItem> {
  readonly lists?: Readonly<Partial<Record<FieldOf<Item, readonly number[]>, ChosenKind>>>;
  readonly flags?: readonly FieldOf<Item, boolean>[];
  readonly numbers?: readonly NumberField<FieldOf<Item, number>>[];
}

const routeIds = { routeIds: 'Route' } as const;
const waits = [
  { name: 'waitTimeWarnThresholdMs', factor: 1000, unit: 's' },
  { name: 'waitTimeErrorThresholdMs', factor: 1000, unit: 's' },
] as const;

/** What can be set for each box; the line, the contents and the time window of some have fields of their own. */
export const itemFields: {
  readonly [Type in CcConfigItem['type']]: ItemFields<Extract<CcConfigItem, { readonly type: Type }>>;
} = {
  Route: { flags: ['initialTargetRoute'], numbers: waits },
  Agents: {
    lists: { ...routeIds, groupIds: 'Group', superiorIds: 'Contact' },
    flags: ['showActiveCalls', 'showAccepted', 'showRinging', 'showVoice', 'showTeams'],
  },
  ActiveCalls: { lists: { selectedRouteIds: 'Route', selectedAgentIds: 'Contact' } },
  Routes: {
    lists: routeIds,
    flags: ['showRepeatedCallers', 'ringDurationForWholeCall'],
    numbers: [
      ...waits,
      { name: 'ringDurationThresholdAccepted', factor: 1000, unit: 's' },
      { name: 'ringDurationThresholdMissed', factor: 1000, unit: 's' },
    ],
  },
  History: { lists: routeIds },
  Unknown: {},
  Summary: { lists: routeIds },
  Alarm: {
    lists: routeIds,
    numbers: [
      { name: 'minCalls' },
      { name: 'serviceLevel', unit: '%' },
      { name: 'serviceQuality', unit: '%' },
      { name: 'missedRatio', unit: '%' },
      { name: 'longestWaitingCall', unit: 's' },
      { name: 'avgRingDuration', unit: 's' },
    ],
  },
};
