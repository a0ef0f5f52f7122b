/*
 * Puts the shell's telephony in the place of the browser's WebRTC. The classes, the event routes
 * and the media devices are set up synchronously, before the first await; then the shell is
 * initialized, and its capabilities are handed to the connection, the devices, the receivers and
 * the senders. From then on calls go from the page's objects to the bridge, and the bridge's
 * events come back through the routes to the object they concern.
 */
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { WebRTCBridge } from '../bridge/web-rtc-bridge';
import { describeCapabilities, toCapabilities } from './codecs';
import {
  processIceCandidateErrorEvent,
  processIceCandidateEvent,
  processStateEvent,
  processStreamEvent,
} from './connection-events';
import { NativeDataChannel } from './data-channel';
import { NativeDtmfSender } from './dtmf-sender';
import { NativeIceCandidate } from './ice-candidate';
import { NativeMediaDevices } from './media-devices';
import { NativeMediaStream } from './media-stream';
import { NativeMediaStreamTrack } from './media-stream-track';
import { useWebRtcBridge } from './native-object';
import { NativePeerConnection } from './peer-connection';
import { NativeRtpReceiver, NativeRtpSender, NativeRtpTransceiver } from './rtp';
import { NativeSessionDescription } from './session-description';
import { NativeVideoRenderer } from './video-renderer';

const log = getLogger('NativeWebRtc');

/** Under their usual names, so that whoever phones needs to know nothing of this. */
const replacements = {
  MediaStream: NativeMediaStream,
  MediaStreamTrack: NativeMediaStreamTrack,
  RTCRtpReceiver: NativeRtpReceiver,
  RTCRtpSender: NativeRtpSender,
  RTCRtpTransceiver: NativeRtpTransceiver,
  RTCDTMFSender: NativeDtmfSender,
  RTCDataChannel: NativeDataChannel,
  RTCPeerConnection: NativePeerConnection,
  RTCSessionDescription: NativeSessionDescription,
  RTCIceCandidate: NativeIceCandidate,
};

/** Has the phone's own telephony do what the browser's does elsewhere; before anything phones, and once for a page. */
export async function installNativeWebRtc(bridge: WebRTCBridge): Promise<void> {
  // Comes first, because replaced classes such as the data channel reach the shell through this
  // shared bridge.
  useWebRtcBridge(bridge);
  for (const [name, value] of Object.entries(replacements)) {
    // Stays writable and configurable, so that the globals can still be assigned or defined anew.
    Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });
  }
  // Listening starts before the shell is initialized, so events that arrive during the wait
  // already find their way.
  routeEvents(bridge);
  const devices = replaceMediaDevices(bridge);

  const capabilities = await bridge.reinitialize(environment.production ? 'Info' : 'Debug');
  NativePeerConnection.capabilities = capabilities;
  log.i('The telephony of the phone', describeCapabilities(capabilities))();
  // Lets those getUserMedia calls go on that came before the shell had answered.
  devices.setSupportedConstraints(capabilities);
  const { audioReceiverCapabilities, videoReceiverCapabilities } = capabilities;
  const { audioSenderCapabilities, videoSenderCapabilities } = capabilities;
  NativeRtpReceiver.setCapabilities(
    toCapabilities(audioReceiverCapabilities),
    toCapabilities(videoReceiverCapabilities),
  );
  NativeRtpSender.setCapabilities(
    toCapabilities(audioSenderCapabilities),
    toCapabilities(videoSenderCapabilities),
  );
  // Comes last, so that the shell hears of it when all capabilities are in place.
  await bridge.triggerOnInitialized();
}

/**
 * Events of streams, tracks, data channels and renderers go to static methods of their classes.
 * Those of a connection are first matched to it by peerConnectionId, so their handlers can count
 * on having one.
 */
function routeEvents(bridge: WebRTCBridge): void {
  /** An event that comes late finds its connection gone. */
  const toConnection =
    <E extends { readonly peerConnectionId: string }>(
      process: (connection: NativePeerConnection, event: E) => void,
    ) =>
    (event: E) => {
      const connection = NativePeerConnection.find(event.peerConnectionId);
      if (connection) process(connection, event);
    };
  // The arrow functions keep "this" on the class, which a bare reference to the static method
  // would lose.
  bridge.mediaStreamOnAddRemoveTrack.on((event) => NativeMediaStream.processEvent(event));
  bridge.mediaStreamOnDestroyed.on((event) => NativeMediaStream.processDestroyed(event));
  bridge.mediaTrackOnStateChange.on((event) => NativeMediaStreamTrack.processStateEvent(event));
  bridge.mediaTrackOnDestroyed.on((event) => NativeMediaStreamTrack.processDestroyed(event));
  bridge.dataChannelOnEvent.on((event) => NativePeerConnection.processDataChannelEvent(event));
  bridge.dataChannelOnCreated.on((event) => NativePeerConnection.processDataChannelCreated(event));
  bridge.peerConnectionOnTrack.on(toConnection(processStreamEvent));
  bridge.peerConnectionOnIceCandidate.on(toConnection(processIceCandidateEvent));
  bridge.peerConnectionOnIceCandidateError.on(toConnection(processIceCandidateErrorEvent));
  bridge.peerConnectionOnState.on(toConnection(processStateEvent));
  bridge.videoTrackRendererOnEvent.on((event) => NativeVideoRenderer.processEvent(event));
}

function replaceMediaDevices(bridge: WebRTCBridge): NativeMediaDevices {
  // The cast admits what the DOM types deny: browsers leave mediaDevices out where the page has no
  // secure context.
  const platform = (navigator as { readonly mediaDevices?: MediaDevices }).mediaDevices;
  // An existing object is kept and just gets new operations, so references to it and its listeners
  // stay valid.
  const target = platform ?? new EventTarget();
  const devices = new NativeMediaDevices(bridge, target);
  // Taking the operations off their object works because they are arrow functions bound to it. As
  // ordinary methods they would run with the target as "this" and miss their fields.
  const { enumerateDevices, getDisplayMedia, getSupportedConstraints, getUserMedia } = devices;
  const operations = { enumerateDevices, getDisplayMedia, getSupportedConstraints, getUserMedia };
  for (const [name, value] of Object.entries(operations)) {
    // An own property of the object hides the browser's method on the prototype.
    Object.defineProperty(target, name, { value, configurable: true });
  }
  if (!platform) Object.defineProperty(navigator, 'mediaDevices', { value: target, configurable: true });
  return devices;
}
