import { EMPTY, firstValueFrom, mergeMap, timeout } from 'rxjs';
import { type Call, callHasCallId, callType } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';

/** A call that has not come by then never will, and a later one is about something else. */
const comesMsecs = 10_000;

/** Calls a number, and answers with the call that begins by it. */
export async function beginCall(
  control: Pick<CallControlService, 'ownActiveCalls' | 'initiateCall'>,
  number: string,
): Promise<Call | undefined> {
  const known = control.ownActiveCalls.value?.calls.map(({ callId }) => callId) ?? [];
  const isNew = (call: Call) =>
    callType(call) === 'Outgoing' && !known.some((callId) => callHasCallId(call, callId));
  await control.initiateCall({ number });
  const begun = control.ownActiveCalls.observe().pipe(
    mergeMap(({ calls }) => calls.filter(isNew)),
    timeout({ first: comesMsecs, with: () => EMPTY }),
  );
  return firstValueFrom(begun, { defaultValue: undefined });
}
