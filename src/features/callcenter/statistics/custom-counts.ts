/*
 * Builds the extra counts that the server is asked for and reads the answers back.
 * serviceCustomCallCounts turns the rules of a dashboard and a box into requests under fixed
 * names, and resultsOf puts the numbers under the same names. From these, serviceLevelOf and
 * serviceQualityOf make percentages. A missing name runs through all steps as "not asked or not
 * answered", which is different from a count of 0.
 */
import {
  CustomCallCount,
  CustomCallCountConstraint,
  type CustomCallCountTarget,
} from '#api/messages/call-statistics';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  type CcDashboardConfig,
  type CcDurationScope,
  type DurationRule,
  usualRule,
} from '../model/dashboard-config';
import type { CcConfigItem } from '../model/items';
import { type Figures, percent } from './figures';

/**
 * Internal and Anywhere share a target, so the server is asked the same for both.
 */
const targets = {
  Route: 'Route',
  Agent: 'Agent',
  Internal: 'Overall',
  Anywhere: 'Overall',
} as const satisfies Record<CcDurationScope, CustomCallCountTarget>;

/** What the server counts beside the usual figures; each is absent while its rule is off. */
export interface CustomCounts {
  readonly serviceLevelCountAccepted?: CustomCallCount;
  readonly serviceLevelCountMissed?: CustomCallCount;
  readonly serviceQualityAll?: CustomCallCount;
  readonly serviceQualityGood?: CustomCallCount;
  /** Calls that rang for less than a threshold. */
  readonly ringDurationAcceptedByThreshold?: CustomCallCount;
  readonly ringDurationMissedByThreshold?: CustomCallCount;
}

export type CustomCountResults = { readonly [Name in keyof CustomCounts]?: number };

/**
 * The computed key sets just one of the two flags, so a request is about either accepted or missed
 * calls.
 */
const count = (calls: 'accepted' | 'missed', ...constraints: readonly CustomCallCountConstraint[]) =>
  CustomCallCount.of({ [calls]: true, constraints: [...constraints] });

/**
 * The scope becomes a target and the duration a whole number of milliseconds, so 1500.4 is sent as
 * 1500.
 */
const constraint = (
  property: 'VoiceDuration' | 'RingDuration',
  operator: 'GreaterThan' | 'LessThan',
  { scope, msecs: value }: DurationRule,
) => CustomCallCountConstraint.of({ property, operator, target: targets[scope], value: Math.round(value) });

export function serviceCustomCallCounts(
  { serviceLevel, serviceQuality }: CcDashboardConfig,
  item: CcConfigItem,
): CustomCounts {
  // Whoever wants a warning gets it, whether or not the boxes show the figure.
  const ruleFor = (name: 'serviceLevel' | 'serviceQuality') =>
    item.type === 'Alarm' && item[name] > 0 ? usualRule : undefined;
  // The dashboard's own rule goes first. Without one, only an alarm box with a threshold above 0
  // falls back to the usual rule; for other boxes nothing is counted.
  const level = serviceLevel ?? ruleFor('serviceLevel');
  const quality = serviceQuality ?? ruleFor('serviceQuality');
  // Used in both quality requests, so that the good calls are a part of all calls that are
  // counted.
  const talked = quality && constraint('VoiceDuration', 'GreaterThan', quality.voice);
  // Spreading undefined or false adds no key, so the names of a rule that is off are left out
  // altogether.
  return {
    ...(level && {
      serviceLevelCountAccepted: count('accepted', constraint('VoiceDuration', 'GreaterThan', level.voice)),
      serviceLevelCountMissed: count('missed', constraint('RingDuration', 'GreaterThan', level.ringing)),
    }),
    ...(talked && {
      serviceQualityAll: count('accepted', talked),
      serviceQualityGood: count('accepted', talked, constraint('RingDuration', 'LessThan', quality.ringing)),
    }),
    ...(item.type === 'Routes' && ringCounts(item)),
  };
}

function ringCounts(item: Extract<CcConfigItem, { type: 'Routes' }>): CustomCounts {
  const scope = item.ringDurationForWholeCall ? 'Anywhere' : 'Route';
  const shorterThan = (msecs: number) => constraint('RingDuration', 'LessThan', { scope, msecs });
  const { ringDurationThresholdAccepted: accepted, ringDurationThresholdMissed: missed } = item;
  // A threshold of 0 asks for nothing; otherwise it would count calls shorter than 0 ms.
  return {
    ...(accepted > 0 && { ringDurationAcceptedByThreshold: count('accepted', shorterThan(accepted)) }),
    ...(missed > 0 && { ringDurationMissedByThreshold: count('missed', shorterThan(missed)) }),
  };
}

/** Finds the results by what was asked for. */
export function resultsOf({ customCallCountResults }: Figures, asked: CustomCounts): CustomCountResults {
  const found = Object.entries(asked).flatMap(([name, wanted]) => {
    // An answer carries its request but not our name for it, so the two are compared by content.
    // The requests passed in have to equal those that were sent: after a change of a rule, older
    // figures don't match and the name stays absent.
    const answer = customCallCountResults?.find(({ customCallCount }) =>
      EqualityHelper.equals(customCallCount, wanted),
    );
    return answer ? [[name, answer.result]] : [];
  });
  return Object.fromEntries(found);
}

/** In percent; nothing while the rule is off or no call has counted. */
export function serviceLevelOf(results: CustomCountResults): number | undefined {
  // Accepted and missed calls are separate groups, so the whole is their sum: 50 accepted and 4
  // missed give 50 of 54. A missing count of missed calls is taken as 0, a missing count of
  // accepted ones leaves the level unknown.
  const { serviceLevelCountAccepted: accepted, serviceLevelCountMissed: missed = 0 } = results;
  return accepted === undefined ? undefined : percent(accepted, accepted + missed);
}

export function serviceQualityOf(results: CustomCountResults): number | undefined {
  // Here the good calls are already among all, so nothing is added up: 40 good ones of 50 are 80
  // percent.
  const { serviceQualityAll: all, serviceQualityGood: good = 0 } = results;
  return all === undefined ? undefined : percent(good, all);
}
