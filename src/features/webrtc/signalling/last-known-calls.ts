import type { Clock } from '#foundation/clock';
import type { ISettableDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import type { WebRtcCallRecord } from './web-rtc-call-record';

/** Error reports tell by these which calls of the history this client carried. */
export interface LastKnownCall {
  readonly callId: string;
  readonly startMs: number;
  /** Absent while the call runs. */
  readonly endMs?: number;
}

export const lastKnownCalls: StoredSettingInfo<readonly LastKnownCall[]> = {
  key: 'lastKnownCalls',
  storeLocation: 'Local',
  defaultValue: [],
};

const kept = 15;

const log = getLogger('LastKnownCalls');

/** Remembers a call of this window, again with each change of it. */
export function callMemory(
  stored: ISettableDataEvent<readonly LastKnownCall[]> | undefined,
  clock: Clock,
): (call: Pick<WebRtcCallRecord, 'callId' | 'startTime' | 'terminatedTime'>) => void {
  const windowStart = clock.now();
  return ({ callId, startTime, terminatedTime }) => {
    if (!callId || !stored) return;
    const call = { callId, startMs: startTime, endMs: terminatedTime };
    stored
      .set(withKnownCall(stored.value ?? [], call, windowStart))
      .catch((error) => log.reason('The last known calls could not be stored', error)());
  };
}

/** The latest first; whatever began before this window did is none of its calls. */
export function withKnownCall(
  stored: readonly unknown[],
  call: LastKnownCall,
  windowStart: number,
): LastKnownCall[] {
  const others = stored.filter(isKnownCall).filter(({ callId, startMs }) => {
    return callId !== call.callId && startMs >= windowStart;
  });
  return [...others, call].sort((a, b) => b.startMs - a.startMs).slice(0, kept);
}

/** What is stored may come from another version. */
function isKnownCall(value: unknown): value is LastKnownCall {
  const { callId, startMs } = (value ?? {}) as Partial<LastKnownCall>;
  return typeof callId === 'string' && typeof startMs === 'number';
}
