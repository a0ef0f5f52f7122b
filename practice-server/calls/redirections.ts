import type { CallParty } from '#api/messages/call-signals';
import type { Route } from '#api/messages/routes';
import type { EntityStore } from '../entities/store';
import { type Directory, type Target, voiceMail } from './directory';
import { refusalOf } from './presence';

/** Where the company's lines pass their calls on to, as their people have set it. */
export class Redirections {
  constructor(
    private readonly company: EntityStore,
    private readonly directory: Directory,
  ) {}

  /** For a call that shall not even ring at this line. */
  atOnce(called: Target, caller: CallParty, reached: boolean): Target | undefined {
    const route = this.routeOf(called, caller);
    if (!route) return undefined;
    const { busyAnsweringMachine, dndAnsweringMachine, unavailableAnsweringMachine } = route;
    const refusal = refusalOf(this.company, called.party.personId);
    const find = (number: string | undefined, toVoiceMail: boolean) =>
      this.find(number, toVoiceMail, route, caller);
    if (route.nextRouteMsecs === 0) return find(route.nextDestination, route.nextAnsweringMachine);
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
    const route = this.company.get('Route', party.preferredDatabaseRouteId ?? 0) as Route | undefined;
    const passesOn = caller.internal ? route?.redirectInternalCalls : route?.redirectExternalCalls;
    return passesOn ? route : undefined;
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
