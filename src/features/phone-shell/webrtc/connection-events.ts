/*
 * Translates the shell's reports about one peer connection into the DOM events that page code
 * listens for. Each function first brings the connection up to date and then dispatches, so that a
 * listener reading the connection finds the state its event speaks of. States are compared before
 * most state events, which keeps repeated reports silent. Tracks are resolved to page objects, and
 * candidates are parsed, before they are put on an event.
 */
import { getLogger } from '#foundation/contract/logging';
import type {
  CandidateErrorEvent,
  CandidateEvent,
  ConnectionStateEvent,
  ConnectionTrackEvent,
} from '../bridge/web-rtc-bridge';
import { toIceCandidate } from './ice-candidate';
import { eventWith } from './native-object';
import type { NativePeerConnection } from './peer-connection';
import { toSessionDescription } from './session-description';

const log = getLogger('NativeWebRtc');

/**
 * From the shell's spelling to that of the browser, as in "haveLocalPrAnswer" to
 * "have-local-pranswer". A name that is not listed gives undefined, and then no event follows.
 */
const signalingStates: Readonly<Record<string, RTCSignalingState>> = {
  stable: 'stable',
  haveLocalOffer: 'have-local-offer',
  haveLocalPrAnswer: 'have-local-pranswer',
  haveRemoteOffer: 'have-remote-offer',
  haveRemotePrAnswer: 'have-remote-pranswer',
  closed: 'closed',
};

// What the shell reports of a connection, as the events that every peer connection has.

export function processStateEvent(connection: NativePeerConnection, event: ConnectionStateEvent): void {
  const { type, iceConnectionState, iceGatheringState } = event;
  const tell = (name: string) => connection.dispatchEvent(new Event(name));
  switch (type) {
    case 'signalingstatechange': {
      const state = signalingStates[event.signalingState ?? ''];
      if (state && connection.changeSignalingState(state)) tell(type);
      // Stands apart from the line above, so the connection is forgotten even if the state was
      // closed already, and listeners hear of the change first.
      if (state === 'closed') connection.forget();
      break;
    }
    case 'negotiationneeded':
      tell(type);
      break;
    case 'iceconnectionstatechange':
      if (iceConnectionState && iceConnectionState !== connection.iceConnectionState) {
        connection.iceConnectionState = iceConnectionState;
        tell(type);
      }
      // The same report may carry the overall state too. It is compared with the known one, so a
      // later peerconnectionstatechange with the same value adds no second event.
      changeConnectionState(connection, event);
      break;
    case 'peerconnectionstatechange':
      changeConnectionState(connection, event);
      if (event.peerConnectionState === 'closed') connection.forget();
      break;
    case 'icegatheringstatechange':
      // A report without a state keeps the old one; the event is sent either way.
      connection.iceGatheringState = iceGatheringState ?? connection.iceGatheringState;
      tell(type);
  }
}

function changeConnectionState(
  connection: NativePeerConnection,
  { peerConnectionState: state }: ConnectionStateEvent,
): void {
  if (!state || state === connection.connectionState) return;
  connection.connectionState = state;
  connection.dispatchEvent(new Event('connectionstatechange'));
}

export function processIceCandidateEvent(connection: NativePeerConnection, event: CandidateEvent): void {
  try {
    // Set before the event, so that a listener which reads localDescription finds the description
    // that came with this candidate.
    if (event.localDescription) connection.localDescription = toSessionDescription(event.localDescription);
    // The candidate is null when the report names no place for it, which tells listeners that the
    // search is over.
    connection.dispatchEvent(eventWith('icecandidate', { candidate: toIceCandidate(event.candidate) }));
  } catch (error) {
    log.d('An ICE candidate was dropped', error)();
  }
}

export function processIceCandidateErrorEvent(
  connection: NativePeerConnection,
  { error }: CandidateErrorEvent,
): void {
  const { address, port, errorCode, errorText } = error ?? {};
  const url = error && `${address}:${port}`;
  connection.dispatchEvent(eventWith('icecandidateerror', { address, errorCode, errorText, port, url }));
}

export function processStreamEvent(connection: NativePeerConnection, event: ConnectionTrackEvent): void {
  if (event.type !== 'addtrack') return;
  if (!event.track?.id) {
    const text = JSON.stringify(event);
    throw new Error(`peerconnection addtrack event with missing track id in data.track, have ${text}`);
  }
  const track = connection.findOrCreateTrack(event.track);
  // Has to come before the search below, which reads the transceivers and compares tracks by
  // identity, not by id.
  connection.updateTransceiversState(event.transceivers);
  const transceiver = connection
    .getTransceivers()
    .find(({ receiver, sender }) => receiver.track === track || sender.track === track);
  if (!transceiver) log.e(`No transceiver for track ${track.id}`)();
  else if (transceiver.receiver.track !== track) log.e(`Receiver didnt update track ${track.id}`)();
  // Without a transceiver the track is still announced, with receiver and transceiver undefined.
  const { receiver } = transceiver ?? {};
  connection.dispatchEvent(eventWith('track', { track, receiver, transceiver, streams: [] }));
}
