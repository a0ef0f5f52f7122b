import type { Call, CallList } from '#features/calls/contract/call-model';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { isWebAddress, type OpenUrlOnCall, urlForCall } from '../contract/open-url-on-call';

interface Surroundings {
  readonly calls: IDataEvent<CallList>;
  readonly setting: IDataEvent<OpenUrlOnCall>;
  isGroupLine(routeId: number): boolean;
  open(url: string): void;
}

/** Opens the page that the user wants to see on calls, once for each. */
export function openUrlsOnCalls({ calls, setting, isGroupLine, open }: Surroundings): Remover {
  let done = new Set<string>();
  const isWanted = (call: Call, { trigger, onlyExternal, onlyGroupRoutes }: OpenUrlOnCall) => {
    const state = trigger === 'ringing' ? 'Ringing' : 'Open';
    const routeId = Number(call.callee?.routeId ?? call.callee?.initialCallee?.routeId ?? 0);
    return (
      call.personalCallDirection === 'Target' &&
      call.state === state &&
      (!onlyExternal || !call.caller?.internal) &&
      (!onlyGroupRoutes || isGroupLine(routeId))
    );
  };
  return calls.on(({ calls: present }) => {
    done = new Set(present.flatMap(({ callId }) => (done.has(callId) ? callId : [])));
    const { value: wanted } = setting;
    if (!wanted?.url || !isWebAddress(wanted.url)) return;
    for (const call of present.filter(({ callId }) => !done.has(callId))) {
      if (!isWanted(call, wanted)) continue;
      done.add(call.callId);
      open(urlForCall(wanted.url, call));
    }
  });
}
