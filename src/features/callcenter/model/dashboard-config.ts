import { CallCenterConfig } from '#api/messages/call-statistics';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { type CcConfigItem, isComplete, itemFromJson, itemToJson } from './items';
import { asList, asNumber, asOneOf, asRecord, type Json } from './read-json';

export const durationScopes = ['Route', 'Agent', 'Internal', 'Anywhere'] as const;
/** Where the duration of a call is measured. */
export type CcDurationScope = (typeof durationScopes)[number];

export interface DurationRule {
  readonly scope: CcDurationScope;
  readonly msecs: number;
}

/** Which calls count for the service level or the service quality. */
export interface ServiceRule {
  readonly voice: DurationRule;
  readonly ringing: DurationRule;
}

/** Proposed to whoever begins to measure, and what warnings go by until then. */
export const usualRule: ServiceRule = {
  voice: { scope: 'Anywhere', msecs: 0 },
  ringing: { scope: 'Anywhere', msecs: 20_000 },
};

/** A dashboard that somebody has put together. */
export interface CcDashboardConfig {
  /** 0 until the server keeps it. */
  readonly id: number;
  readonly name: string;
  readonly items: readonly CcConfigItem[];
  /** Who else may use it. */
  readonly groupsIds: readonly number[];
  readonly global: boolean;
  /** The share of calls that were answered in time. */
  readonly serviceLevel?: ServiceRule;
  /** The share of the answered calls that did not wait long. */
  readonly serviceQuality?: ServiceRule;
  /** As it was read, with whatever only another version knows; nothing when that was no JSON at all. */
  readonly stored?: Json;
}

const log = getLogger('CcDashboardConfig');

export const emptyConfig = (name: string): CcDashboardConfig => ({
  id: 0,
  name,
  items: [],
  groupsIds: [],
  global: false,
  stored: {},
});

export function configFromServer({ id, name, groupsIds, json, global }: CallCenterConfig): CcDashboardConfig {
  const stored = parse(json ?? '', id);
  return {
    id,
    name: name ?? '',
    items: asList(stored?.items).map(itemFromJson),
    groupsIds: groupsIds ?? [],
    global,
    serviceLevel: ruleFromJson(stored, 'sl'),
    serviceQuality: ruleFromJson(stored, 'sq'),
    stored,
  };
}

export function configToServer(config: CcDashboardConfig): CallCenterConfig {
  const { id, name, items, groupsIds, global, serviceLevel, serviceQuality, stored } = config;
  const before = new Map(asList(stored?.items).map((item) => [asRecord(item).id, asRecord(item)]));
  const json = JSON.stringify({
    ...stored,
    items: items.map((item) => itemToJson(item, before.get(item.id))),
    ...changedRule(serviceLevel, stored, 'sl'),
    ...changedRule(serviceQuality, stored, 'sq'),
  });
  return CallCenterConfig.of({ id, name, groupsIds: [...groupsIds], global, json });
}

export const isValidConfig = ({ name, items }: CcDashboardConfig): boolean =>
  !!name.trim() && items.every(isComplete);

function parse(json: string, id: number): Json | undefined {
  try {
    return asRecord(json ? JSON.parse(json) : {});
  } catch (error) {
    log.reason(`Dashboard ${id} is unreadable`, error)();
    return undefined;
  }
}

function ruleFromJson(json: Json | undefined, prefix: 'sl' | 'sq'): ServiceRule | undefined {
  const read = (name: 'Voice' | 'Ringing'): DurationRule | undefined => {
    const scope = asOneOf(json?.[`${prefix}${name}Constraint`], durationScopes);
    const msecs = asNumber(json?.[`${prefix}${name}Ms`], -1);
    return scope && msecs >= 0 ? { scope, msecs } : undefined;
  };
  const [voice, ringing] = [read('Voice'), read('Ringing')];
  return voice && ringing && { voice, ringing };
}

/** One that nobody has touched stays as it is stored. */
function changedRule(rule: ServiceRule | undefined, stored: Json | undefined, prefix: 'sl' | 'sq'): Json {
  if (EqualityHelper.equals(rule, ruleFromJson(stored, prefix))) return {};
  return {
    [`${prefix}VoiceConstraint`]: rule?.voice.scope,
    [`${prefix}VoiceMs`]: rule?.voice.msecs,
    [`${prefix}RingingConstraint`]: rule?.ringing.scope,
    [`${prefix}RingingMs`]: rule?.ringing.msecs,
  };
}
