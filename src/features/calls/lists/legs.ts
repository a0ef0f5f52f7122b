import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { WebRtcCallControllerService, WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import type { Leg } from '../rules/answer-permissions';

const types: readonly MediaStreamType[] = ['Audio', 'Video', 'Screen'];

export function describeLeg(controller: WebRtcCallControllerService, info: WebRtcCallInfo): Leg {
  const { webrtcCallId, terminated } = info;
  if (terminated) return { info, canAnswer: [], canResume: [] };
  return {
    info,
    canAnswer: types.filter((type) => controller.canAnswer(webrtcCallId, type)),
    canResume: types.filter((type) => controller.canResume(webrtcCallId, type)),
  };
}
