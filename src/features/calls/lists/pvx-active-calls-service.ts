import type { CallClientService } from '#api/clients/functions';
import { askAgain } from '#api/contract/api-client';
import type { ActiveCall, Data } from '#api/contract/messages';
import { ActiveCallsListRequest, type ActiveCallsListResponse } from '#api/messages/active-calls';
import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

/** Calls that ring elsewhere would be missed meanwhile. */
const longestPause = 60_000;

const log = getLogger('ServerCalls');

/** The calls as the server told them, with the time on both clocks. */
export interface ServerCallList {
  readonly serverTime: number;
  readonly localTime: number;
  readonly calls: readonly Data<ActiveCall>[];
  /** They were there before the line was lost, or before the server began anew. */
  readonly vanished: readonly Data<ActiveCall>[];
}

/** By then, somebody may have set the clock of this computer. */
const clockIsGoodMsecs = 600_000;

/** Keeps the server's lists of running calls up to date, for as long as somebody wants them. */
export class PvxActiveCallsService {
  /** By which this computer's clock is ahead of the server's, and since when that is known. */
  private clocks?: { readonly ahead: number; readonly since: number };

  constructor(
    private readonly client: CallClientService,
    private readonly clock: Clock,
  ) {}

  /** The user's own calls with those of the user's groups, or all that the user may see. */
  registerCalls(own: boolean, callback: (list: ServerCallList) => void): Remover {
    const request = ActiveCallsListRequest.of({ mine: own, showWaiting: true, showRingingDelay: true });
    let calls: ServerCallList['calls'] = [];
    const subscription = this.client.api
      .permanentSubscription(() => this.client.observeActiveCalls(request))
      .pipe(
        askAgain((error) => log.reason('The server tells nothing of running calls', error)(), longestPause),
      )
      .subscribe((response) => {
        const { serverTime } = response;
        const localTime = this.timeOf(serverTime);
        const before = calls;
        calls = updateCalls(calls, response);
        const isGone = ({ callId }: Data<ActiveCall>) => !calls.some((call) => isSameCall(call, callId));
        callback({ serverTime, localTime, calls, vanished: response.full ? before.filter(isGone) : [] });
      });
    return () => subscription.unsubscribe();
  }

  /** By the clock of this computer. What comes later than usual has waited for a line, and was sent before. */
  private timeOf(serverTime: number): number {
    const now = this.clock.now();
    const { ahead, since } = this.clocks ?? { ahead: Number.POSITIVE_INFINITY, since: now };
    if (now - serverTime < ahead || now - since > clockIsGoodMsecs)
      this.clocks = { ahead: now - serverTime, since: now };
    return serverTime + (this.clocks?.ahead ?? 0);
  }
}

/** Calls can get another number while they run. */
export const isSameCall = (record: Data<ActiveCall>, callId: string | undefined) =>
  !!callId && (record.callId === callId || !!record.otherCallids?.includes(callId));

/** Each call keeps its place. */
export function updateCalls(
  known: ServerCallList['calls'],
  { full, updated = [], removedCallIds = [] }: Data<ActiveCallsListResponse>,
): ServerCallList['calls'] {
  const calls = new Map((full ?? known).map((call) => [call.callId, call]));
  for (const call of updated) calls.set(call.callId, call);
  for (const id of removedCallIds) calls.delete(id);
  return [...calls.values()];
}
