import type { Call, CallList } from '../contract/call-model';

/** Each call as the newest list shows it. */
export function unionOfCalls(lists: readonly (CallList | undefined)[], now: number): CallList {
  const [newest, ...older] = lists
    .filter((list) => !!list?.calls.length)
    .sort((a, b) => b!.localTime - a!.localTime) as CallList[];
  const calls = new Map<string, Call>();
  for (const call of [newest, ...older].flatMap((list) => list?.calls ?? [])) {
    if (!calls.has(call.callId)) calls.set(call.callId, call);
  }
  return {
    serverTime: newest?.serverTime ?? 0,
    localTime: newest?.localTime ?? now,
    calls: [...calls.values()],
  };
}
