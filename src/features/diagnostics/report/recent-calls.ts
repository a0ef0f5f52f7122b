import type { CallClientService } from '#api/clients/functions';
import { CallHistoryListRequest, type HistoryCall } from '#api/messages/call-history';
import type { Clock } from '#foundation/clock';
import { DateHelper } from '#foundation/contract/dates';
import type { VoipCallOption } from '#host/contract/windows';

/** A call that this device carried itself. */
export interface KnownCall {
  readonly callId: string;
  readonly startMs: number;
  readonly endMs?: number;
}

/** Without any known calls, nothing can be told, so every call counts. */
export function isLastKnownWebRtcCall(
  { callId, startTime, endTime }: Pick<HistoryCall, 'callId' | 'startTime' | 'endTime'>,
  known: readonly KnownCall[],
  serverClockDelta = 0,
): boolean {
  if (!known.length) return true;
  const tolerance = Math.abs(serverClockDelta) + 1000;
  const near = (one: number, other = Number.NaN) => Math.abs(one - other) < tolerance;
  return known.some(
    (call) =>
      (!!callId && call.callId.startsWith(callId)) ||
      (near(startTime, call.startMs) && near(endTime, call.endMs)),
  );
}

export function historyCallToDisplay(call: HistoryCall, german: boolean): string {
  const { displayName, internalNumber, externalNumber } = call.sourceParticipant ?? {};
  const party = displayName || internalNumber || externalNumber || 'Unknown';
  const time = DateHelper.format(new Date(call.startTime), german ? 'DD.MM.YYYY HH:mm' : 'DD/MM/YYYY HH:mm');
  const [from, to] = german ? ['von', 'nach'] : ['from', 'to'];
  const dialed = call.dialedNumberBeautified || call.dialedNumber;
  return `${time} ${from} ${party} ${to} ${dialed}`.replaceAll('|', '');
}

export interface RecentCallsOptions {
  readonly calls: Pick<CallClientService, 'requestCallHistory'>;
  readonly clock: Clock;
  readonly since: number;
  readonly isKnown: (call: HistoryCall) => boolean;
  readonly german: boolean;
}

const patienceMsecs = 3000;

/** The latest comes last, which the form offers first. A report never waits long for them, nor fails without them. */
export function getVoipCallInfos(options: RecentCallsOptions): Promise<readonly VoipCallOption[]> {
  const { calls, clock, since, isKnown, german } = options;
  const request = CallHistoryListRequest.of({
    directionType: 'MineActive',
    orderField: 'starttime',
    orderDesc: true,
    startTimeStart: new Date(since),
    maxResults: 15,
  });
  return new Promise((resolve) => {
    const stopWaiting = clock.after(patienceMsecs, () => resolve([]));
    calls
      .requestCallHistory(request)
      .then(({ full }) =>
        (full ?? [])
          .filter(isKnown)
          .map((call) => ({ id: String(call.id), label: historyCallToDisplay(call, german) }))
          .reverse(),
      )
      .catch(() => [])
      .then((found) => {
        stopWaiting();
        resolve(found);
      });
  });
}
