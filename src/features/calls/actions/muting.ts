import type { ActiveCall, Data } from '#api/contract/messages';
import { CallActionMuteRequest, type MuteAction } from '#api/messages/call-actions';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { Call } from '../contract/call-model';
import type { SoundWay } from '../contract/calls';
import { otherParty, ownParty } from '../model/call';
import { ownCallsIn } from '../rules/end-conference';
import { type CallContext, log } from './context';

// By the server, which another device of the user or whoever leads a conference has asked to.
const isSilenced = ({ allowDisableSendAudio, canSendAudio }: Data<ActiveCall>) =>
  allowDisableSendAudio && !canSendAudio;
/** Guests, who have no list of calls, learn it over the call itself. */
const keptSilent = ({ calls }: Call, leg: WebRtcCallInfo) =>
  calls.length ? calls.some(isSilenced) : leg.silenced;
const isDeafened = ({ allowDisableReceiveAudio, canReceiveAudio }: Data<ActiveCall>) =>
  allowDisableReceiveAudio && !canReceiveAudio;

/** Who hears whom. Muted is the user, and not one of their calls: on all devices, and until they press the button. */
export function muting(context: CallContext) {
  const { muted } = context;
  const { controller, userMedia } = context.around;

  async function muteByServer(
    call: Call,
    muteAction: MuteAction,
    reason: string,
    [own, other] = [ownParty(call), otherParty(call)],
  ): Promise<boolean> {
    if (!own || !other) throw RejectionReason.internal('not mine');
    if (call.closeTime) return false;
    log.i(`Sending mute action because ${reason}`)();
    const request = CallActionMuteRequest.of({
      callId: own.callId,
      endPointIds: [...own.openEndPointIds],
      otherCallId: other.callId,
      otherEndPointIds: [...other.openEndPointIds],
      muteAction,
    });
    return context.ask(request, (message = 'mute error') => message);
  }

  /** The calls here that the server lets nobody hear, and whether they are heard again once it does. */
  const silenced = new Map<number, boolean>();
  // Whoever is silenced by others learns of it like one who has muted himself, and so do the others.
  context.lists.ownActiveCalls.on(({ calls }) => {
    for (const call of calls) {
      const leg = context.legOf(call);
      if (!leg || call.status !== 'Open') continue;
      if (keptSilent(call, leg) === silenced.has(leg.webrtcCallId)) continue;
      const { localMute, webrtcCallId } = leg;
      const opens = silenced.get(webrtcCallId);
      if (opens === undefined) silenced.set(webrtcCallId, !localMute);
      else silenced.delete(webrtcCallId);
      if (opens ?? !localMute) userMedia.setLocalMute(webrtcCallId, opens === undefined);
    }
  });

  const ownCalls = () => context.lists.ownActiveCalls.value?.calls ?? [];

  /** For all of the user's calls in a conference, as they may go on in another of them after a hold. */
  function setMuted(calls: readonly Call[], on: boolean): void {
    const talk = calls.map((call) => context.legOf(call)).find((leg) => leg?.currentWebRtcCall);
    if (talk) userMedia.setLocalMute(talk.webrtcCallId, on);
    muted.set(calls, on);
  }

  let known: readonly string[] = [];
  // What waits here follows, also when the user has spoken on another device since. A talk does when they press there.
  muted.all.on((ids) => {
    const before = known;
    known = ids;
    for (const call of ownCalls()) {
      const leg = context.legOf(call);
      const hasChanged = before.includes(call.callId) !== muted.has(call);
      if (leg && (hasChanged || !leg.currentWebRtcCall))
        userMedia.setLocalMute(leg.webrtcCallId, muted.has(call));
    }
  });

  let conferences: ReadonlyMap<string, string | undefined> = new Map();
  /** Whoever was muted in a conference is so in whatever joins it, and otherwise goes on in it as they talk now. */
  context.lists.ownActiveCalls.on(({ calls }) => {
    const before = conferences;
    conferences = new Map(calls.map(({ callId, conferenceId }) => [callId, conferenceId]));
    const hasCome = ({ callId, conferenceId }: Call) => before.get(callId) !== conferenceId;
    const joined = calls.filter((call) => call.conferenceId && hasCome(call) && context.legOf(call));
    for (const id of new Set(joined.map(({ conferenceId }) => conferenceId))) {
      const members = ownCallsIn(id, calls);
      const talk = members.find((call) => context.legOf(call)?.currentWebRtcCall);
      const isMuted = members.some((call) => muted.has(call) && (!talk || call === talk || !hasCome(call)));
      // What others have silenced is for them to open.
      if (isMuted || !talk?.callActionInfo.muteLocal) setMuted(members, isMuted);
    }
  });

  async function mute(call: Call, on: boolean, reason: string): Promise<boolean> {
    const [leg, latest] = [context.legOf(call), context.latest(call)];
    context.quiet.set([latest], false);
    if (!on && leg?.silenced && !latest.calls.length) return false;
    // From now on, the user decides.
    if (leg && silenced.has(leg.webrtcCallId)) silenced.set(leg.webrtcCallId, false);
    log.i(`${on ? 'Mute' : 'Unmute'} ${leg?.debugInfo ?? latest.callId}, because ${reason}`)();
    // Other phones know only what the server does.
    if (leg || !context.phoneOf(latest)) {
      const others = ownCallsIn(latest.conferenceId, ownCalls()).filter((one) => one !== latest);
      setMuted([latest, ...others], on);
    }
    if (on ? leg : !latest.calls.some(isSilenced)) return true;
    return muteByServer(latest, on ? 'DisableSendAudio' : 'EnableSendAudio', reason);
  }

  async function muteFarEnd(call: Call, on: boolean): Promise<boolean> {
    const [leg, latest] = [context.legOf(call), context.latest(call)];
    const done = !!leg && controller.setRemoteMute(leg.webrtcCallId, on);
    if (leg && (on || !latest.calls.some(isDeafened))) return done;
    return muteByServer(latest, on ? 'DisableReceiveAudio' : 'EnableReceiveAudio', 'user');
  }

  return {
    muteLocal: (call: Call, reason: string) => mute(call, true, reason),
    unmuteLocal: (call: Call, reason: string) => mute(call, false, reason),
    muteRemote: (call: Call) => muteFarEnd(call, true),
    unmuteRemote: (call: Call) => muteFarEnd(call, false),
    async muteMember(call: Call, callerSide: boolean, sound: SoundWay, on: boolean): Promise<boolean> {
      const latest = context.latest(call);
      const { caller, callee } = latest;
      const sides: [typeof caller, typeof caller] = callerSide ? [caller, callee] : [callee, caller];
      return muteByServer(latest, `${on ? 'Disable' : 'Enable'}${sound}Audio`, 'moderation', sides);
    },
  };
}
