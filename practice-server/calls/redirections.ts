import type { CallParty } from '#api/messages/call-signals';
import type { Route } from '#api/messages/routes';
import type { Clock } from '#foundation/clock';
import type { EntityStore } from '../entities/store';
import { type Directory, type Target, voiceMail } from './directory';
import type { Phone } from './phones';
import { refusalOf } from './presence';
import { appliesAt, isAmong, isTurnedAway, replaceDialled } from './rules';

/** Where the company's lines pass their calls on to, as their people have set it. */
export class Redirections {
  constructor(
    private readonly company: EntityStore,
    private readonly directory: Directory,
    private readonly clock: Clock,
  ) {}

  /** The number that is really called; colleagues are not reached by way of the dial plan. */
  dialled(number: string): string {
    const isInside = /[a-z]/i.test(number) || this.directory.find(number)?.party.internal;
    return isInside ? number : replaceDialled(number, new Date(this.clock.now()), this.company);
  }

  turnsAway({ party }: Target, { preferredNumber }: CallParty): boolean {
    const route = this.lineOf(party);
    return !!route && !!preferredNumber && isTurnedAway(preferredNumber, route, this.company);
  }

  /** For a call that shall not even ring at this line. */
  atOnce(called: Target, { party: caller, scout }: Phone, reached: boolean): Target | undefined {
    const route = this.routeOf(called, caller);
    if (!route) return undefined;
    const { busyAnsweringMachine, dndAnsweringMachine, unavailableAnsweringMachine } = route;
    const refusal = refusalOf(this.company, called.party.personId);
    const find = (number: string | undefined, toVoiceMail: boolean) =>
      this.find(number, toVoiceMail, route, caller);
    if (route.nextRouteMsecs === 0) return find(route.nextDestination, route.nextAnsweringMachine);
    if (refusal === 'DND' && scout?.ignoresDnd) return undefined;
    if (refusal === 'DND') return find(route.dndDestination, dndAnsweringMachine);
    if (refusal === 'Busy') return find(route.busyDestination, busyAnsweringMachine);
    return reached ? undefined : find(route.unavailableDestination, unavailableAnsweringMachine);
  }

  /** For a call that nobody has answered by then. */
  later(
    called: Target,
    caller: CallParty,
  ): { readonly afterMsecs: number; readonly target: Target } | undefined {
    const route = this.routeOf(called, caller);
    if (!route || route.nextRouteMsecs <= 0) return undefined;
    const target = this.find(route.nextDestination, route.nextAnsweringMachine, route, caller);
    return target && { afterMsecs: route.nextRouteMsecs, target };
  }

  /** Lines may keep the calls of colleagues, or those from outside. */
  private routeOf({ party }: Target, caller: CallParty): Route | undefined {
    const route = this.lineOf(party);
    const passesOn = caller.internal ? route?.redirectInternalCalls : route?.redirectExternalCalls;
    return route && passesOn ? this.atThisTime(route, caller) : undefined;
  }

  private lineOf({ preferredDatabaseRouteId = 0 }: CallParty): Route | undefined {
    return this.company.get('Route', preferredDatabaseRouteId) as Route | undefined;
  }

  /** What was chosen for certain times goes before what holds otherwise. */
  private atThisTime(route: Route, { preferredNumber = '' }: CallParty): Route {
    const now = new Date(this.clock.now());
    const timed = route.timedRedirects?.find((one) => {
      const { redirectType, fromFilter } = one!;
      const isMeant =
        redirectType === 'Anonymous'
          ? !preferredNumber
          : redirectType !== 'NotAnonymous' || !!preferredNumber;
      return (
        isMeant && (!fromFilter || isAmong(preferredNumber, fromFilter)) && appliesAt(one!, now, this.company)
      );
    });
    if (!timed) return route;
    const { targetNumber: nextDestination, targetNumberMsecs: nextRouteMsecs } = timed;
    return Object.assign(route.deepCopy(), { nextRouteMsecs, nextDestination, nextAnsweringMachine: false });
  }

  private find(
    number: string | undefined,
    toVoiceMail: boolean,
    { redirectToSource }: Route,
    caller: CallParty,
  ): Target | undefined {
    if (toVoiceMail) return { party: voiceMail, personIds: [] };
    const target = number ? this.directory.find(number) : undefined;
    // An assistant who takes somebody's calls may still reach that person.
    const isCaller = !!caller.personId && target?.party.personId === caller.personId;
    return isCaller && !redirectToSource ? undefined : target;
  }
}
