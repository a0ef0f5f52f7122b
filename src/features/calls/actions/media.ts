import {
  hasCamera,
  hasScreen,
  type MediaStreamType,
  type ScreenOptions,
} from '#features/webrtc/contract/media';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { Call, CallActionInfo } from '../contract/call-model';
import type { CallContext } from './context';

/** What is sent and seen of a call. */
export function media(context: CallContext) {
  const { controller, settings } = context.around;

  function requireLeg(call: Call): WebRtcCallInfo {
    const leg = context.legOf(call);
    if (!leg) throw RejectionReason.internal('not a webrtc call');
    return leg;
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
