/*
 * Answers with the calls that the viewer asked for and, for a subscription, goes on telling what
 * changes. One filter made from the request decides for both, widened to conferences in which a
 * chosen call still runs. The set of shown ids is shared by the updates and the delayed removals,
 * so that a client is told to remove only what it was shown, and only once.
 */
import { ActiveCallsListRequest, ActiveCallsListResponse } from '#api/messages/active-calls';
import type { PersonRoute } from '#api/messages/routes';
import { JidHelper } from '#foundation/contract/jids';
import { displaysIn } from '../entities/displays';
import type { EntityStore } from '../entities/store';
import { type Handler, requireLogin } from '../queries/exchange';
import { gather } from '../queries/gather';
import type { Server } from '../server';
import type { Call } from './call';
import { describeCall, legsOf } from './records';

/** A call that has ended is shown once more, with its reason, before it goes. */
const farewell = 1000;

/** The calls of the user, or those of colleagues, groups and lines; without a choice everybody's. */
export const list =
  ({ calls, clock, company }: Server): Handler =>
  (content, exchange) => {
    // Any other content counts as a request without a choice.
    const request = content instanceof ActiveCallsListRequest ? content : new ActiveCallsListRequest();
    const viewerId = requireLogin(exchange.asker).account.user.userPersonId ?? 0;
    const isChosen = chooser(request, viewerId, company);
    const conference = ({ conferenceId }: Call) =>
      conferenceId ? calls.all().filter((call) => call.conferenceId === conferenceId) : [];
    // Whoever takes part in a conference sees the others in it.
    const isWanted = (call: Call) =>
      isChosen(call) || conference(call).some((other) => !other.endTime && isChosen(other));
    const describe = (call: Call) => {
      const isRoom = JidHelper.isRoomConferenceNumber(call.conferenceId);
      return describeCall(call, viewerId, isRoom ? conference(call).filter((other) => other !== call) : []);
    };
    const respond = (fields: Partial<ActiveCallsListResponse>) => {
      const referenced = displaysIn([...(fields.full ?? []), ...(fields.updated ?? [])], company);
      return ActiveCallsListResponse.of({ serverTime: clock.now(), referenced, ...fields });
    };

    const wanted = calls.all().filter(isWanted);
    if (exchange.subscribe) {
      // Ids that the client has on its screen; deleting from it tells whether a removal is still
      // news.
      const shown = new Set(wanted.map(({ id }) => id));
      const remove = (id: string) => {
        if (shown.delete(id)) exchange.answer(respond({ removedCallIds: [id] }));
      };
      const tell = gather<Call>((changed) => {
        // A change of one call can alter what the others in its conference show. If A and B share
        // one and both change, the list is A, A, B, B, A, B, and the set leaves A, B.
        const concerned = [...new Set([...changed].flatMap((call) => [call, ...conference(call)]))];
        const updated = concerned.filter(isWanted);
        // They may go on without the user, or the user in another one, which comes with the same news.
        const gone = concerned.filter((call) => !updated.includes(call) && shown.delete(call.id));
        if (!updated.length && !gone.length) return;
        for (const { id } of updated) shown.add(id);
        exchange.answer(
          respond({ updated: updated.map(describe), removedCallIds: gone.map(({ id }) => id) }),
        );
        // The timer may find the call already gone, as when it was removed with other news or
        // changed twice after its end; remove then stays silent.
        for (const { id, endTime } of changed) if (endTime) clock.after(farewell, () => remove(id));
      });
      exchange.onEnd(calls.onChange.on(tell));
    }
    return respond({ full: wanted.map(describe) });
  };

function chooser(
  request: ActiveCallsListRequest,
  viewerId: number,
  company: EntityStore,
): (call: Call) => boolean {
  const { mine, personIds = [], groupIds = [], routeIds = [] } = request;
  // With mine, the listed persons are ignored, but members of the groups below are still added:
  // viewer 7 asking for mine and person 8 gets only 7.
  const byPerson = new Set(mine ? [viewerId] : personIds);
  for (const { personId, groupId } of groupIds.length ? (company.all('Route') as PersonRoute[]) : [])
    if (personId && groupIds.includes(groupId)) byPerson.add(personId);
  if (!mine && !byPerson.size && !routeIds.length) return () => true;
  // A call fits by a leg of a chosen person, or by a chosen line of anybody involved, including
  // those who brought it or passed it on and may have no leg any more.
  return (call) =>
    [...byPerson].some((id) => legsOf(call, id).length) ||
    [
      call.target,
      call.broughtBy,
      ...(call.passedOnBy ?? []),
      ...call.legs.map(({ phone }) => phone.party),
    ].some((party) => party && routeIds.includes(party.preferredDatabaseRouteId));
}
