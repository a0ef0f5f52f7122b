import type { ActiveCall, Data } from '#api/contract/messages';
import { CallActionMuteRequest, type MuteAction } from '#api/messages/call-actions';
import {
  hasCamera,
  hasScreen,
  type MediaStreamType,
  type ScreenOptions,
} from '#features/webrtc/contract/media';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { Call, CallActionInfo } from '../contract/call-model';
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

/** What is sent, heard and seen of a call. */
export function media(context: CallContext) {
  const { controller, userMedia, settings } = context.around;

  function requireLeg(call: Call): WebRtcCallInfo {
    const leg = context.legOf(call);
    if (!leg) throw RejectionReason.internal('not a webrtc call');
    return leg;
  }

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

  /** Whoever has merged calls may go on in another of them after a hold, and stays as muted as before. */
  context.lists.ownActiveCalls.on(({ calls }) => {
    for (const call of calls) {
      const talk = context.legOf(call);
      if (!talk?.currentWebRtcCall) continue;
      for (const other of ownCallsIn(call.conferenceId, calls)) {
        const leg = context.legOf(other);
        if (leg && leg !== talk) userMedia.setLocalMute(leg.webrtcCallId, talk.localMute);
      }
    }
  });

  async function mute(call: Call, on: boolean, reason: string): Promise<boolean> {
    const [leg, latest] = [context.legOf(call), context.latest(call)];
    if (leg) {
      if (!on && !latest.calls.length && leg.silenced) return false;
      // From now on, the user decides.
      if (silenced.has(leg.webrtcCallId)) silenced.set(leg.webrtcCallId, false);
      log.i(`${on ? 'Mute' : 'Unmute'} ${leg.debugInfo}, because ${reason}`)();
      userMedia.setLocalMute(leg.webrtcCallId, on);
      if (on || !latest.calls.some(isSilenced)) return true;
    }
    return muteByServer(latest, on ? 'DisableSendAudio' : 'EnableSendAudio', reason);
  }

  async function muteFarEnd(call: Call, on: boolean): Promise<boolean> {
    const [leg, latest] = [context.legOf(call), context.latest(call)];
    const done = !!leg && controller.setRemoteMute(leg.webrtcCallId, on);
    if (leg && (on || !latest.calls.some(isDeafened))) return done;
    return muteByServer(latest, on ? 'DisableReceiveAudio' : 'EnableReceiveAudio', 'user');
  }

  /** Changes what is sent, if the call allows it now. */
  async function show(
    call: Call,
    allowed: (info: CallActionInfo) => boolean,
    choose: (sent: MediaStreamType | undefined) => MediaStreamType | undefined,
    options: ScreenOptions,
  ): Promise<boolean> {
    const leg = context.legOf(call);
    const type = leg && choose(leg.localMediaType);
    if (!type || !allowed(context.latest(call).callActionInfo)) return false;
    return controller.resume(leg.webrtcCallId, type, options);
  }

  const canShowBoth = () => !!settings.availableCallDeviceSettings.value?.webRtcTypes.includes('ScreenVideo');

  const tell = async (call: Call, say: (webrtcCallId: number) => boolean) => {
    const leg = context.legOf(call);
    return !!leg && say(leg.webrtcCallId);
  };
  const tellById = async (callId: string, say: (webrtcCallId: number) => boolean) => {
    const call = context.lists.activeCallById(callId);
    return !!call && tell(call, say);
  };

  return {
    async hold(call: Call): Promise<boolean> {
      return controller.hold(requireLeg(call).webrtcCallId);
    },

    /** Whatever the next calls are made with; nobody shows a screen again by just coming back. */
    async unhold(call: Call, type?: MediaStreamType): Promise<boolean> {
      const { webrtcCallId, localMediaType } = requireLeg(call);
      const showsCamera = hasCamera(localMediaType) && controller.canResume(webrtcCallId, 'Video');
      return controller.resume(webrtcCallId, type ?? (showsCamera ? 'Video' : 'Audio'));
    },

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

    enableCamera: (call: Call) =>
      show(
        call,
        ({ canEnableCamera }) => canEnableCamera,
        (sent) => (sent === 'Screen' && canShowBoth() ? 'ScreenVideo' : 'Video'),
        { forceScreenReselection: false, shareScreenAudio: false },
      ),

    enableScreenSharing: (call: Call, forceScreenReselection = true) =>
      show(
        call,
        ({ canEnableScreenSharing }) => canEnableScreenSharing,
        (sent) => (sent === 'Video' && canShowBoth() ? 'ScreenVideo' : 'Screen'),
        { forceScreenReselection },
      ),

    /** Lets the user choose another screen. */
    switchScreenSharing: (call: Call) =>
      show(
        call,
        ({ canEnableScreenSharing, canDisableScreenSharing }) =>
          canEnableScreenSharing || canDisableScreenSharing,
        (sent) => (hasScreen(sent) ? sent : undefined),
        { forceScreenReselection: true },
      ),

    async sendDtmf(call: Call, digits: string, silent = false): Promise<void> {
      const { webrtcCallId } = requireLeg(call);
      if (!silent) context.around.playDtmf?.(digits);
      controller.sendDtmf(webrtcCallId, digits);
    },

    requestAttention: (call: Call, raised: boolean) =>
      tell(call, (id) => controller.requestAttention(id, raised)),
    sendEmotion: (call: Call, emotion: number) => tell(call, (id) => controller.sendEmotion(id, emotion)),
    sendRttMessage: (callId: string, openedAt: number, finished: boolean, text: string) =>
      tellById(callId, (id) => controller.sendRttMessage(id, openedAt, finished, text)),
    sendOverwriteParticipantLocalVolume: (callId: string, participant: number, volume: number) =>
      tellById(callId, (id) => controller.sendVolumeOverride(id, participant, volume)),
  };
}
