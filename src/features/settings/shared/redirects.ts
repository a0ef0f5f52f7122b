import type { UserRight } from '#api/messages/roles';
import { Route } from '#api/messages/routes';
import { EqualityHelper } from '#foundation/contract/equality';

/** When a line passes its calls on. `Immediate` overrules all others. */
export const redirectTypes = ['Immediate', 'AfterTime', 'Busy', 'Dnd', 'Unavailable'] as const;
export type RedirectType = (typeof redirectTypes)[number];

export interface RedirectTarget {
  readonly to: 'Nobody' | 'AnsweringMachine' | 'Number';
  readonly number?: string;
  /** How long it rings before, for `AfterTime`. */
  readonly afterMsecs?: number;
}

export const usualRingMsecs = 20_000;

/** Whose calls are passed on, and who gets through all the same. */
export const routeRules = [
  {
    label: 'route-redirection.redirect',
    rules: ['redirectInternalCalls', 'redirectExternalCalls', 'redirectToSource'],
  },
  { label: 'route-redirection.ignoreDnd', rules: ['ignoreInternalDnd', 'ignoreExternalDnd', 'ignoreVipDnd'] },
] as const;
export type RouteRule = (typeof routeRules)[number]['rules'][number];

export const usualRoute = new Route();

const nobody: RedirectTarget = { to: 'Nobody' };

const conditions = {
  Busy: ['busyDestination', 'busyAnsweringMachine'],
  Dnd: ['dndDestination', 'dndAnsweringMachine'],
  Unavailable: ['unavailableDestination', 'unavailableAnsweringMachine'],
} as const;

const target = (number: string | undefined, machine: boolean, hasVoiceMail: boolean): RedirectTarget => {
  if (machine) return hasVoiceMail ? { to: 'AnsweringMachine' } : nobody;
  return number?.trim() ? { to: 'Number', number: number.trim() } : nobody;
};

/** Where the line's calls go in this case; to a voice mail only as long as there is one. */
export function redirectOf(
  route: Route,
  type: RedirectType,
  hasVoiceMail = route.answeringMachineId > 0,
): RedirectTarget {
  const { nextRouteMsecs } = route;
  const general = target(route.nextDestination, route.nextAnsweringMachine, hasVoiceMail);
  if (type === 'Immediate') return nextRouteMsecs === 0 ? general : nobody;
  if (type === 'AfterTime') return nextRouteMsecs > 0 ? { ...general, afterMsecs: nextRouteMsecs } : nobody;
  const [destination, machine] = conditions[type];
  return target(route[destination], route[machine], hasVoiceMail);
}

/** To each number, or "am" for the voice mail, when calls go there. */
export function determineRedirectTypeByTarget(route: Route): ReadonlyMap<string, readonly RedirectType[]> {
  const isImmediate = redirectOf(route, 'Immediate').to !== 'Nobody';
  const types = redirectTypes.filter((type) => (type === 'Immediate') === isImmediate);
  const byTarget = new Map<string, RedirectType[]>();
  for (const type of types) {
    const { to, number = 'am' } = redirectOf(route, type);
    if (to !== 'Nobody') byTarget.set(number, [...(byTarget.get(number) ?? []), type]);
  }
  return byTarget;
}

/** The number that was typed for this case before something else was chosen. */
export function lastNumber(route: Route, type: RedirectType): string | undefined {
  if (type === 'Immediate') return route.immediateDestination;
  return type === 'AfterTime' ? route.afterTimeDestination : route[conditions[type][0]];
}

/** Whether calls go the same ways, whatever numbers a line remembers besides. */
export function isSameRedirection(one: Route, other: Route): boolean {
  const waysOf = (route: Route) => [
    ...redirectTypes.map((type) => redirectOf(route, type)),
    ...routeRules.flatMap(({ rules }) => rules.map((rule) => route[rule])),
  ];
  return EqualityHelper.equals(waysOf(one), waysOf(other));
}

/** What a line holds that keeps all its calls. */
export const noRedirects = {
  nextRouteMsecs: -1,
  nextDestination: '',
  nextAnsweringMachine: false,
  immediateDestination: '',
  immediateAnsweringMachine: false,
  afterTimeMs: 0,
  afterTimeDestination: '',
  afterTimeAnsweringMachine: false,
  busyDestination: '',
  busyAnsweringMachine: false,
  dndDestination: '',
  dndAnsweringMachine: false,
  unavailableDestination: '',
  unavailableAnsweringMachine: false,
} satisfies Partial<Route>;

/**
 * What changes in a line when it is to pass its calls on in this way; of several lines, `route` is what they have in
 * common. Each remembers its own number while its voice mail answers.
 */
export function redirectChanges(
  route: Route,
  type: RedirectType,
  { to, number, afterMsecs }: RedirectTarget,
): Partial<Route> {
  const machine = to === 'AnsweringMachine';
  const destination = (to === 'Number' && number?.trim()) || '';
  const general = { nextDestination: destination, nextAnsweringMachine: machine };
  const remember = (field: keyof Route) => !machine && { [field]: destination };
  /** Whoever deletes a number letter by letter doesn't mean the first of them. */
  const emptied = (...fields: (keyof Route)[]) =>
    number === '' && Object.fromEntries(fields.map((field) => [field, '']));
  if (type === 'Immediate') {
    if (to === 'Nobody')
      return { ...emptied('nextDestination', 'immediateDestination'), ...withoutImmediate(route) };
    return {
      ...general,
      ...remember('immediateDestination'),
      immediateAnsweringMachine: machine,
      nextRouteMsecs: 0,
      // What was over before does not come back when this ends.
      ...(route.nextRouteMsecs < 0 && { afterTimeMs: 0 }),
    };
  }
  if (type === 'AfterTime') {
    if (to === 'Nobody') return { ...general, ...emptied('afterTimeDestination'), nextRouteMsecs: -1 };
    const afterTimeMs = afterMsecs || route.afterTimeMs || usualRingMsecs;
    const kept = { ...remember('afterTimeDestination'), afterTimeAnsweringMachine: machine };
    return { ...general, ...kept, afterTimeMs, nextRouteMsecs: afterTimeMs };
  }
  const [destinationField, machineField] = conditions[type];
  // Such as to a voice mail that was removed since; the server would go on putting it first.
  const isOver = route.nextRouteMsecs === 0 && redirectOf(route, 'Immediate').to === 'Nobody';
  return {
    ...(isOver && withoutImmediate(route)),
    ...remember(destinationField),
    [machineField]: machine,
  };
}

/** What was redirected after a time before is so again. */
function withoutImmediate({ afterTimeMs, afterTimeDestination, afterTimeAnsweringMachine }: Route) {
  if (!(afterTimeMs > 0)) return { nextRouteMsecs: -1 };
  return {
    nextRouteMsecs: afterTimeMs,
    nextDestination: afterTimeDestination,
    nextAnsweringMachine: afterTimeAnsweringMachine,
  };
}

interface Reader {
  hasRight(right: UserRight): boolean;
  readonly ownRouteIds: readonly number[];
  readonly groupIds: readonly number[];
  readonly companyId: number;
}

/** Whether somebody who can't change the line may know to which numbers its calls go. */
export function mayReadRedirects({ id, groupId, companyId }: Route, reader: Reader): boolean {
  if (reader.ownRouteIds.includes(id)) return reader.hasRight('ReadRedirectsOfOwnVoipRoutes');
  if (reader.groupIds.includes(groupId)) return reader.hasRight('ReadRedirectsOfGroupVoipRoutes');
  const isColleague = companyId > 0 && companyId === reader.companyId;
  return isColleague && reader.hasRight('ReadRedirectsOfCompanyVoipRoutes');
}
