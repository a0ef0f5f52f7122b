/*
 * Turns the stored JSON of one user's views into typed objects, and finds, replaces and prunes
 * those views. Two tables keyed by the type of box, one naming its list in the config and one
 * reading an entry, let the same few functions serve every type. Stored entries go through the
 * readers in userConfigFromJson; viewOf calls the same readers with an almost empty object when
 * nothing is stored. withView and withoutStrangers return a new config and leave the one they are
 * given as it is.
 */
import type { CcConfigItem, CcItemType } from './items';
import { type BoxContent, boxContents } from './items';
import { asList, asNumber, asOneOf, asRecord, asSome, type Json } from './read-json';

/**
 * The type below is derived from this list, so a name added here is at once allowed in code and
 * accepted when JSON is read.
 */
export const agentStatusNames = ['available', 'active', 'reworking', 'dnd', 'offline'] as const;
export type CurrentAgentStatus = (typeof agentStatusNames)[number];

/** `Values` ends with what the server has counted; `Full` also shows the empty rest. */
export const historyTimeframes = ['Full', 'Values', 'Last1H', 'Last2H'] as const;
export type HistoryTimeframe = (typeof historyTimeframes)[number];

export type TimeframeByType = Readonly<Partial<Record<BoxContent, HistoryTimeframe>>>;

export interface RouteItemUserConfig {
  readonly id: number;
  readonly box1Selected?: BoxContent;
  readonly box2Selected?: BoxContent;
  /** An empty list shows everybody. */
  readonly agentStatusBox1: readonly CurrentAgentStatus[];
  readonly agentStatusBox2: readonly CurrentAgentStatus[];
  readonly timeframeByTypeBox1: TimeframeByType;
  readonly timeframeByTypeBox2: TimeframeByType;
}

export interface AgentsItemUserConfig {
  readonly id: number;
  readonly agentStatus: readonly CurrentAgentStatus[];
  readonly filterByActivity: boolean;
  readonly groupAgentsByRoute: boolean;
}

const callStateFilters = ['Ringing', 'Accepted'] as const;

export interface ActiveCallsItemUserConfig {
  readonly id: number;
  readonly oldestCallFirst: boolean;
  /** Absent for all. */
  readonly callStateFilter?: (typeof callStateFilters)[number];
  /** Also calls that have left the line for another one. */
  readonly withInitialCallee: boolean;
}

export const callbackFilters = ['With', 'Open', 'Mine', 'Done', 'None'] as const;

export interface HistoryItemUserConfig {
  readonly id: number;
  /** Absent for all calls. */
  readonly callbackRequest?: (typeof callbackFilters)[number];
}

/** What the lists of lines compare. */
export interface SummaryItemUserConfig {
  readonly id: number;
  readonly max: 'ring' | 'voice';
  readonly call: 'accepted' | 'missed';
  readonly avg: 'ring' | 'voice';
}

export interface AlarmItemUserConfig {
  readonly id: number;
  readonly notifications: boolean;
  readonly notificationsOnDnd: boolean;
}

/**
 * Its keys are the source of ViewedType: a type added here makes the compiler ask for an entry in
 * both lists and readers.
 */
interface ViewOfType {
  readonly Route: RouteItemUserConfig;
  readonly Agents: AgentsItemUserConfig;
  readonly ActiveCalls: ActiveCallsItemUserConfig;
  readonly History: HistoryItemUserConfig;
  readonly Summary: SummaryItemUserConfig;
  readonly Alarm: AlarmItemUserConfig;
}

/** A box that users may look at in their own way. */
export interface ViewedItem<Type extends ViewedType> {
  readonly id: number;
  readonly type: Type;
}

/** How one user looks at the boxes of a dashboard; what was never changed is absent. */
export interface CallCenterUserConfig {
  /** Of the dashboard. */
  readonly id: number;
  readonly routeConfig: readonly RouteItemUserConfig[];
  readonly agentConfig: readonly AgentsItemUserConfig[];
  readonly activeCallsConfig: readonly ActiveCallsItemUserConfig[];
  readonly historyConfig: readonly HistoryItemUserConfig[];
  readonly summaryConfig: readonly SummaryItemUserConfig[];
  readonly alarmConfig: readonly AlarmItemUserConfig[];
}

export type ViewedType = keyof ViewOfType;
export type ItemView<Type extends ViewedType = ViewedType> = ViewOfType[Type];

const lists = {
  Route: 'routeConfig',
  Agents: 'agentConfig',
  ActiveCalls: 'activeCallsConfig',
  History: 'historyConfig',
  Summary: 'summaryConfig',
  Alarm: 'alarmConfig',
} as const satisfies Record<ViewedType, keyof CallCenterUserConfig>;

/**
 * Each reader has to cope with an empty object, because viewOf uses it that way. The comparison
 * picks the default: `=== true` turns a missing or null flag into false, `!== false` turns it into
 * true. The id is passed in, as a box without a stored entry has no JSON to take it from.
 */
const readers: { readonly [Type in ViewedType]: (json: Json, id: number) => ViewOfType[Type] } = {
  Route: (json, id) => ({
    id,
    box1Selected: asOneOf(json.box1Selected, boxContents),
    box2Selected: asOneOf(json.box2Selected, boxContents),
    // There was one list for both boxes.
    agentStatusBox1: asSome(json.agentStatusBox1 ?? json.agentStatus, agentStatusNames),
    agentStatusBox2: asSome(json.agentStatusBox2 ?? json.agentStatus, agentStatusNames),
    timeframeByTypeBox1: timeframes(json.timeframeByTypeBox1),
    timeframeByTypeBox2: timeframes(json.timeframeByTypeBox2),
  }),
  Agents: (json, id) => ({
    id,
    agentStatus: asSome(json.agentStatus, agentStatusNames),
    filterByActivity: json.filterByActivity === true,
    groupAgentsByRoute: json.groupAgentsByRoute !== false,
  }),
  ActiveCalls: (json, id) => ({
    id,
    oldestCallFirst: json.oldestCallFirst !== false,
    callStateFilter: asOneOf(json.callStateFilter, callStateFilters),
    withInitialCallee: json.withInitialCallee !== false,
  }),
  History: (json, id) => ({ id, callbackRequest: asOneOf(json.callbackRequest, callbackFilters) }),
  Summary: (json, id) => ({
    id,
    max: asOneOf(json.max, ['ring', 'voice']) ?? 'ring',
    call: asOneOf(json.call, ['accepted', 'missed']) ?? 'accepted',
    avg: asOneOf(json.avg, ['ring', 'voice']) ?? 'ring',
  }),
  Alarm: (json, id) => ({
    id,
    notifications: json.notifications === true,
    notificationsOnDnd: json.notificationsOnDnd === true,
  }),
};

/** Stored as an object, and by older versions as a list of pairs. */
function timeframes(value: unknown): TimeframeByType {
  // Both forms become pairs of content and timeframe, so the checks below exist only once.
  const pairs = Array.isArray(value) ? value.map(asList) : Object.entries(asRecord(value));
  const known = pairs.flatMap(([key, frame]) => {
    const [type, timeframe] = [asOneOf(key, boxContents), asOneOf(frame, historyTimeframes)];
    // An unknown content, an unknown timeframe or the content 'Agents' drops just this pair; the
    // others stay.
    return type && type !== 'Agents' && timeframe ? [[type, timeframe] as const] : [];
  });
  // If a stored list names the same content twice, the later pair wins.
  return Object.fromEntries(known);
}

export function userConfigFromJson(value: unknown): CallCenterUserConfig {
  const json = asRecord(value);
  // The type parameter ties the list, the reader and the result together, so that read('Route')
  // can't end up in agentConfig.
  const read = <Type extends ViewedType>(type: Type) =>
    asList(json[lists[type]]).map((entry) => readers[type](asRecord(entry), asNumber(asRecord(entry).id)));
  return {
    id: asNumber(json.id),
    routeConfig: read('Route'),
    agentConfig: read('Agents'),
    activeCallsConfig: read('ActiveCalls'),
    historyConfig: read('History'),
    summaryConfig: read('Summary'),
    alarmConfig: read('Alarm'),
  };
}

/**
 * Differs on purpose from what the reader assumes: a stored entry without withInitialCallee reads
 * as true, while a box without any entry starts with false.
 */
const newViews: { readonly [Type in ViewedType]?: Json } = { ActiveCalls: { withInitialCallee: false } };

/** As the user has left it, or as it is at first. */
export function viewOf<Type extends ViewedType>(
  config: CallCenterUserConfig | undefined,
  type: Type,
  itemId: number,
): ViewOfType[Type] {
  // A stored view is taken whole and not mixed with newViews. The cast is needed because the
  // lookup yields the union of all views.
  const stored = config?.[lists[type]].find(({ id }) => id === itemId);
  return (stored as ViewOfType[Type] | undefined) ?? readers[type](newViews[type] ?? {}, itemId);
}

/**
 * The caller has to pass the type that the view belongs to; the signature doesn't tie the two
 * together, and the type alone decides which list is changed.
 */
export function withView(
  config: CallCenterUserConfig,
  type: ViewedType,
  view: ItemView,
): CallCenterUserConfig {
  // Taking out the old view first leaves one entry for each changed box. The new one goes to the
  // end: changing box 2 in a list of 1, 2, 3 gives 1, 3, 2, which is harmless for viewOf, as it
  // searches by id.
  const others = config[lists[type]].filter(({ id }) => id !== view.id);
  return { ...config, [lists[type]]: [...others, view] };
}

/** Forgets the views of boxes that are gone. */
export function withoutStrangers(
  config: CallCenterUserConfig,
  items: readonly CcConfigItem[],
): CallCenterUserConfig {
  const kept = Object.entries(lists).map(([type, list]) => {
    // The ids are gathered for each type separately, so a view survives only while its box exists
    // with the same type. If box 5 turns from Route into Agents, its entry in routeConfig goes.
    const ids = new Set(items.flatMap((item) => ((item.type as CcItemType) === type ? item.id : [])));
    return [list, config[list].filter(({ id }) => ids.has(id))];
  });
  // The spread comes first to keep the dashboard's id, then the pruned lists replace the old ones.
  return { ...config, ...Object.fromEntries(kept) };
}
