import type { CallControlService } from '#features/calls/contract/calls';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('OneTalk');

/** Whoever is talked to in one tab of this browser doesn't hear what the user says in another: that call waits, as it would here. */
export function talkInOneTab(
  calls: Pick<CallControlService, 'currentWebRtcCall' | 'hold'>,
  server: string | undefined,
): Remover {
  if (!('BroadcastChannel' in globalThis)) return () => {};
  const channel = new BroadcastChannel(`talk ${server}`);
  const talk = () => {
    const call = calls.currentWebRtcCall.value;
    return call?.status === 'Open' ? call : undefined;
  };
  let told: string | undefined;
  const remove = calls.currentWebRtcCall.on(() => {
    const id = talk()?.callId;
    if (id && id !== told) channel.postMessage(id);
    told = id;
  });
  channel.onmessage = ({ data }: MessageEvent<string>) => {
    const call = talk();
    // One that has moved there ends here by itself.
    if (call && call.callId !== data) log.reason('Hold for another tab', calls.hold(call))();
  };
  return () => {
    remove();
    channel.close();
  };
}
