import type { StoredSettingInfo } from '../../settings/contract/settings-store';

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
