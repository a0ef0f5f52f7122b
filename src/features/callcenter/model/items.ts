import { IdGenerator } from '#foundation/contract/formats';
import { asIds, asList, asNumber, asOneOf, asRecord, asSome, type Json } from './read-json';
import { type TimeWindow, timeWindowFromJson, validateCcTimeRange } from './time-window';

const statArrayTypes = [
  'AvgRingDurationForType',
  'AvgRingDuration',
  'MaxRingDuration',
  'MaxRingDurationForType',
  'MaxVoiceDuration',
  'AvgVoiceDuration',
  'CancelledCalls',
  'TotalCalls',
  'EndedCalls',
  'AcceptedCalls',
  'MissedCalls',
  'ToExternal',
] as const;

/** A figure that charts show over time. */
export type StatArrayType = (typeof statArrayTypes)[number];

/** What a box of a line can show, in the order of its menu. */
export const boxContents = ['CallStatus', 'Agents', ...statArrayTypes] as const;
export type BoxContent = (typeof boxContents)[number];

interface Item<Type extends string> {
  readonly id: number;
  readonly type: Type;
}

/** Waiting times from which on a call is shown as a warning or an error; 0 switches them off. */
export interface WaitThresholds {
  readonly waitTimeWarnThresholdMs: number;
  readonly waitTimeErrorThresholdMs: number;
}

export interface CcRouteConfigItem extends Item<'Route'>, TimeWindow, WaitThresholds {
  readonly routeId: number;
  /** Counts calls where they were first called, and else where they were last. */
  readonly initialTargetRoute: boolean;
  readonly box1: readonly BoxContent[];
  readonly box2: readonly BoxContent[];
}

export interface CcAgentsConfigItem extends Item<'Agents'> {
  readonly superiorIds: readonly number[];
  readonly groupIds: readonly number[];
  readonly routeIds: readonly number[];
  readonly showTeams: boolean;
  readonly showActiveCalls: boolean;
  readonly showAccepted: boolean;
  readonly showRinging: boolean;
  readonly showVoice: boolean;
}

export interface CcActiveCallsConfigItem extends Item<'ActiveCalls'> {
  readonly selectedRouteIds: readonly number[];
  readonly selectedAgentIds: readonly number[];
}

export interface CcRoutesConfigItem extends Item<'Routes'>, TimeWindow, WaitThresholds {
  readonly routeIds: readonly number[];
  readonly showRepeatedCallers: boolean;
  /** The two thresholds count the ringing of the whole call, not only that on the line. */
  readonly ringDurationForWholeCall: boolean;
  /** Calls that rang for less are also counted apart; 0 switches it off. */
  readonly ringDurationThresholdAccepted: number;
  readonly ringDurationThresholdMissed: number;
}

export interface CcHistoryConfigItem extends Item<'History'> {
  readonly routeIds: readonly number[];
}

export interface CcSummaryConfigItem extends Item<'Summary'> {
  readonly routeIds: readonly number[];
}

/** Percentages and seconds; 0 switches a rule off. */
export interface AlarmThresholds {
  /** Fewer calls say nothing about a day. */
  readonly minCalls: number;
  readonly serviceLevel: number;
  readonly serviceQuality: number;
  readonly missedRatio: number;
  readonly longestWaitingCall: number;
  readonly avgRingDuration: number;
}

export interface CcAlarmConfigItem extends Item<'Alarm'>, AlarmThresholds {
  readonly routeIds: readonly number[];
}

/** What another version has put there; it keeps its place. */
export interface CcUnknownConfigItem extends Item<'Unknown'> {
  readonly stored: unknown;
}

/** One box of a dashboard. */
export type CcConfigItem =
  | CcRouteConfigItem
  | CcAgentsConfigItem
  | CcActiveCallsConfigItem
  | CcRoutesConfigItem
  | CcHistoryConfigItem
  | CcSummaryConfigItem
  | CcAlarmConfigItem
  | CcUnknownConfigItem;

export type CcItemType = Exclude<CcConfigItem['type'], 'Unknown'>;
export const itemTypes = [
  'Summary',
  'Route',
  'Agents',
  'ActiveCalls',
  'Routes',
  'History',
  'Alarm',
] as const satisfies readonly CcItemType[];

/** Fields that only another version knows stay with their box. */
export function itemFromJson(stored: unknown): CcConfigItem {
  const json = asRecord(stored);
  const id = asNumber(json.id) || IdGenerator.createId();
  const type = asOneOf(json.type, itemTypes);
  return type ? ({ ...json, id, ...readers[type](json) } as CcConfigItem) : { id, type: 'Unknown', stored };
}

/** With what only another version can show in the two places of a line, as it was stored. */
export function itemToJson(item: CcConfigItem, stored: Json | undefined): unknown {
  if (item.type === 'Unknown') return item.stored;
  if (item.type !== 'Route') return item;
  const strangers = (box: 'box1' | 'box2') =>
    asList(stored?.[box]).filter((content) => !(boxContents as readonly unknown[]).includes(content));
  return { ...item, box1: [...item.box1, ...strangers('box1')], box2: [...item.box2, ...strangers('box2')] };
}

export const createItem = (type: CcItemType): CcConfigItem => itemFromJson({ type });

const thresholds = (json: Json): WaitThresholds => ({
  waitTimeWarnThresholdMs: asNumber(json.waitTimeWarnThresholdMs),
  waitTimeErrorThresholdMs: asNumber(json.waitTimeErrorThresholdMs),
});
const routeIds = (json: Json) => ({ routeIds: asIds(json.routeIds) });

type Reader<Type extends CcItemType> = (json: Json) => Omit<Extract<CcConfigItem, Item<Type>>, 'id'>;

const readers: { readonly [Type in CcItemType]: Reader<Type> } = {
  Route: (json) => ({
    type: 'Route',
    ...timeWindowFromJson(json),
    ...thresholds(json),
    routeId: asNumber(json.routeId),
    initialTargetRoute: json.initialTargetRoute === true,
    box1: asSome(json.box1, boxContents),
    box2: asSome(json.box2, boxContents),
  }),
  Agents: (json) => ({
    type: 'Agents',
    ...routeIds(json),
    superiorIds: asIds(json.superiorIds),
    groupIds: asIds(json.groupIds),
    showTeams: json.showTeams !== false,
    showActiveCalls: json.showActiveCalls !== false,
    showAccepted: json.showAccepted !== false,
    showRinging: json.showRinging !== false,
    showVoice: json.showVoice !== false,
  }),
  ActiveCalls: (json) => ({
    type: 'ActiveCalls',
    selectedRouteIds: asIds(json.selectedRouteIds),
    selectedAgentIds: asIds(json.selectedAgentIds),
  }),
  Routes: (json) => ({
    type: 'Routes',
    ...routeIds(json),
    ...timeWindowFromJson(json),
    ...thresholds(json),
    showRepeatedCallers: json.showRepeatedCallers === true,
    ringDurationForWholeCall: json.ringDurationForWholeCall === true,
    ringDurationThresholdAccepted: asNumber(json.ringDurationThresholdAccepted),
    ringDurationThresholdMissed: asNumber(json.ringDurationThresholdMissed),
  }),
  History: (json) => ({ type: 'History', ...routeIds(json) }),
  Summary: (json) => ({ type: 'Summary', ...routeIds(json) }),
  Alarm: (json) => ({
    type: 'Alarm',
    ...routeIds(json),
    minCalls: asNumber(json.minCalls),
    serviceLevel: asNumber(json.serviceLevel),
    serviceQuality: asNumber(json.serviceQuality),
    missedRatio: asNumber(json.missedRatio),
    longestWaitingCall: asNumber(json.longestWaitingCall),
    avgRingDuration: asNumber(json.avgRingDuration),
  }),
};

/** Keys of texts that say what keeps an item from being saved, for the fields that they are about. */
export function itemErrors(
  item: CcConfigItem,
): Readonly<Record<'line' | 'numbers' | 'time', readonly string[]>> {
  if (item.type === 'Route') {
    const line = item.routeId > 0 ? [] : ['app.callcenter.config.error.route.noRoute'];
    return { line, numbers: thresholdErrors(item), time: validateCcTimeRange(item) };
  }
  if (item.type === 'Routes') {
    const { ringDurationThresholdAccepted: accepted, ringDurationThresholdMissed: missed } = item;
    const negative = accepted < 0 || missed < 0 ? ['error.mustBePositive'] : [];
    return { line: [], numbers: [...negative, ...thresholdErrors(item)], time: validateCcTimeRange(item) };
  }
  return { line: [], numbers: [], time: [] };
}

export const isComplete = (item: CcConfigItem): boolean => !Object.values(itemErrors(item)).flat().length;

function thresholdErrors(item: CcRouteConfigItem | CcRoutesConfigItem): readonly string[] {
  const { type, waitTimeWarnThresholdMs: warn, waitTimeErrorThresholdMs: error } = item;
  // Of a single line, two colours from the same time on would never show the first of them.
  const isWrong = type === 'Route' ? warn >= error : warn > error;
  return error > 0 && isWrong ? ['app.callcenter.config.error.route.waitWarnLargerThanError'] : [];
}
