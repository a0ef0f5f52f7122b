import type { Call, ParticipantDisplay } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { CallInfo, OsIntegrationService } from '#host/contract/os-integration';

const log = getLogger('CallInformation');

/** Tells the host of calls, once each time that something of interest to other programs happens. */
export function tellHostOfCalls(
  host: Pick<OsIntegrationService, 'isSendCallInfoToHost' | 'sendCallInfoToHost'>,
  calls: Pick<CallControlService, 'ownActiveCalls' | 'allCalls'>,
): Remover {
  /** What happened to the calls that are still listed. */
  const told = new Map<string, Set<string>>();
  const removers: Remover[] = [];
  let over = false;

  const tell = (event: string, call: Call, own: boolean) => {
    const events = told.get(call.callId) ?? new Set();
    if (events.has(event)) return;
    told.set(call.callId, events.add(event));
    host.sendCallInfoToHost(describe(call, own));
  };
  const forgetPast = () => {
    const lists = [calls.ownActiveCalls.value, calls.allCalls.value];
    const present = new Set(lists.flatMap((list) => list?.calls.map(({ callId }) => callId) ?? []));
    for (const callId of told.keys()) if (!present.has(callId)) told.delete(callId);
  };
  const start = async () => {
    const wanted = await host.isSendCallInfoToHost();
    if (!wanted || over) return;
    removers.push(
      calls.ownActiveCalls.on(({ calls: list }) => {
        forgetPast();
        for (const call of list.filter((each) => !isDialOut(each))) {
          const opened = call.openClientTime > 0;
          if (isIncoming(call)) tell(opened ? 'accepted' : 'new', call, true);
          if (opened && call.closeTime > 0) tell('ended', call, true);
        }
      }),
    );
    if (wanted !== 'all') return;
    removers.push(
      calls.allCalls.on(({ calls: list }) => {
        forgetPast();
        for (const call of list) if (isIncoming(call) && !isDialOut(call)) tell('new', call, false);
      }),
    );
  };
  start().catch((error) => log.reason('Tell other programs of calls', error)());
  return () => {
    over = true;
    for (const remove of removers) remove();
  };
}

/** The server calls the user first, who has placed the call by a click. */
const isDialOut = ({ calls }: Call) => calls.some(({ dialout }) => dialout);
const isIncoming = ({ personalCallDirection }: Call) => personalCallDirection === 'Target';

function describe(call: Call, own: boolean): CallInfo {
  const numberOf = (party?: ParticipantDisplay) => party?.externalNumber ?? '';
  const nameOf = (party?: ParticipantDisplay) => party?.displayName ?? '';
  return {
    own,
    incoming: isIncoming(call),
    accepted: call.state === 'Open' || call.state === 'Hold',
    closed: call.closeTime > 0,
    sourceNumber: numberOf(call.caller),
    sourceDisplayName: nameOf(call.caller),
    destinationNumber: numberOf(call.callee),
    destinationDisplayName: nameOf(call.callee),
  };
}
