/**
 * The client as a phone: it registers its devices with the server, and then both sides exchange the signals of each
 * call. A dialog is one call of this client; the server's own call can have several end points.
 */
import {
  bool,
  contents,
  enumeration,
  field,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  mapByNumber,
  OptionalInt32,
  OptionalInt64,
  one,
  optionalBool,
  optionalDouble,
  optionalInt32,
  optionalInt64,
  text,
  unordered,
} from '../codec/fields';
import { EntityDisplay } from './data-access';
import { SipPhone } from './devices';

export type EndPointClosedReason = MemberOf<typeof EndPointClosedReason>;
export const EndPointClosedReason = enumeration('EndPointClosedReason', [
  'Busy',
  'Declined',
  'Ended',
  'Canceled',
  'Referred',
  'Failed',
  'NotFound',
  'DND',
  'AnsweredElsewhere',
]);

export type SignalType = MemberOf<typeof SignalType>;
export const SignalType = enumeration('SignalType', [
  'Invite',
  'Trying',
  'Ringing',
  'Ok',
  'Ack',
  'Decline',
  'Bye',
  'DisplayChange',
  'ChangeEndPoint',
  'UpdateStreamDescriptors',
  'LogError',
]);

export type StreamDirection = MemberOf<typeof StreamDirection>;
export const StreamDirection = enumeration('StreamDirection', [
  'SendRecv',
  'SendOnly',
  'RecvOnly',
  'Inactive',
]);

export type StreamType = MemberOf<typeof StreamType>;
export const StreamType = enumeration('StreamType', ['Audio', 'Image', 'Video', 'Screen']);

export type TrickleState = MemberOf<typeof TrickleState>;
export const TrickleState = enumeration('TrickleState', ['New', 'Gathering', 'Complete']);

export type UserChatStatus = MemberOf<typeof UserChatStatus>;
export const UserChatStatus = enumeration('UserChatStatus', ['Offline', 'Away', 'Online']);

/** One side of a call, as it is to be shown. */
export class CallParty extends Message {
  static override className = 'CallParty';

  preferredNumber = text('pn', 2);
  preferredDisplayName = text('pdn', 3);
  preferredDatabaseRouteId = int64('pdri', 4);
  preferredDeviceId = int64('pdi', 5);
  routeInfo = text('ri', 6);
  imageUrl = text('img', 7);
  companyId = int64('cid', 8);
  personId = int64('pid', 9);
  anonymous = bool('an', 10);
  internal = bool('int', 11);
  internalNumber = text('in', 12);
}

export class ParticipantInfo extends Message {
  static override className = 'ParticipantInfo';

  me = bool('me', 2);
  party = one(CallParty, 'party', 3);
}

export class CallParties extends Message {
  static override className = 'CallParties';

  local = one(CallParty, 'local', 2);
  remote = one(CallParty, 'remote', 3);
}

/** What one media section of the session description carries. */
export class StreamDescriptor extends Message {
  static override className = 'StreamDescriptor';

  streamType = one(StreamType, 'streamType', 2);
  /** A key of the signal's `remoteParticipants`. */
  participantId = text('participantId', 3);
  direction = one(StreamDirection, 'direction', 4);
  stopped = bool('stopped', 5);
}

/** One step of a call, in either direction; the first of a new call is an invite. */
export class CallSignal extends Message {
  static override className = 'CallSignal';

  dialogId = text('did', 2);
  endPointId = text('eid', 3);
  callId = text('cid', 4);
  signalType = one(SignalType, 'ty', 5);
  /** Answers by itself after so long; -1 for never, also where null stands for it. */
  autoAnswerSeconds = field(OptionalInt32, 'aa', 6, -1);
  local = one(CallParty, 'src', 7);
  remote = one(CallParty, 'trg', 8);
  sdp = text('sdp', 9);
  conference = bool('conf', 10);
  /** By the `mid` of the media section. */
  streamDescriptorPerMid = map(StreamDescriptor, 'sd', 11);
  remoteParticipants = map(ParticipantInfo, 'pi', 12);
  requireSdpAnswer = bool('rsa', 13);
  closedReason = one(EndPointClosedReason, 'cr', 14);
  closedReasonMessage = text('cm', 15);
}

/** One way to reach this client, as the browser describes it. */
export class IceCandidate extends Message {
  static override className = 'IceCandidate';

  address = text('a', 2);
  candidate = text('ca', 3);
  component = text('co', 4);
  foundation = text('fo', 5);
  port = int32('po', 6);
  priority = int32('pri', 7);
  protocol = text('pro', 8);
  relatedAddress = text('ra', 9);
  relatedPort = int32('rp', 10);
  sdpMLineIndex = int32('ml', 11);
  sdpMid = text('mi', 12);
  tcpType = text('tt', 13);
  type = text('ty', 14);
  usernameFragment = text('uf', 15);
}

/** The candidates found since the last event. */
export class TrickleEvent extends Message {
  static override className = 'TrickleEvent';

  state = one(TrickleState, 'state', 2);
  candidates = list(IceCandidate, 'candidates', 3);
}

export class WebRtcStreamStatistics extends Message {
  static override className = 'WebRtcStreamStatistics';

  timestampInFractionalMsecsSinceEpoch = optionalDouble('ts', 2);
  goodPackets = optionalInt32('gp', 3);
  lostPackets = optionalInt32('lo', 4);
  duplicatePackets = optionalInt32('du', 5);
  minJitterUsecs = optionalInt32('mij', 6);
  maxJitterUsecs = optionalInt32('maj', 7);
  meanJitterUsecs = optionalInt32('mej', 8);
  devJitterUsecs = optionalInt32('dej', 9);
}

/** By number of the stream: what came in, and what went out. */
export class WebRtcCallStatistics extends Message {
  static override className = 'WebRtcCallStatistics';

  callStreamStatistics = mapByNumber(WebRtcStreamStatistics, 'callStreamStatistics', 2);
  outboundStreamStatistics = mapByNumber(WebRtcStreamStatistics, 'outboundStreamStatistics', 3);
}

/** Carries a signal, candidates or statistics of one call to the server. */
export class CallSendQueryContent extends Message {
  static override className = 'CallSendQueryContent';

  loginId = text('loginId', 2);
  dialogId = text('dialogId', 3);
  callSignal = one(CallSignal, 'callSignal', 4);
  trickleEvent = one(TrickleEvent, 'trickleEvent', 5);
  callStatistics = one(WebRtcCallStatistics, 'callStatistics', 6);
  safeDialogId = text('safeDialogId', 7);
}

/** A signal in the answer counts like one that the server pushed. */
export class CallSendResponse extends Message {
  static override className = 'CallSendResponse';

  id = text('id', 2);
  success = bool('success', 3);
  errorMessage = text('errorMessage', 4);
  signal = one(CallSignal, 'signal', 5);
}

/** Registers this client as the given phones; without any, it only asks what the server supports. */
export class CallSubscribeQueryContent extends Message {
  static override className = 'CallSubscribeQueryContent';
  static override tag = { t: 'CallSubscribe' };

  userAgent = text('userAgent', 2);
  registerForDeviceIds = unordered(OptionalInt64, 'registerForDeviceIds', 3);
  registerForVideo = bool('registerForVideo', 4);
  registerForData = bool('rd', 5);
  videoCodecSupport = text('vc', 6);
  videoCodecSupportSend = text('vcs', 7);
  videoCodecSupportRecv = text('vcr', 8);
  registerForStreamDescriptorUpdates = bool('sdu', 9);
  guaranteedResponseToSdp = bool('guaranteedResponseToSdp', 10);
  registerForAppDevices = bool('registerForAppDevices', 11);
}

export class CallSubscribeResponse extends Message {
  static override className = 'CallSubscribeResponse';

  loginId = text('loginId', 2);
  /** Otherwise this user has no calls in the browser. */
  supported = bool('supported', 3);
  registeredDeviceIds = unordered(OptionalInt64, 'registeredDeviceIds', 4);
  appDeviceIds = unordered(OptionalInt64, 'ad', 5);
  mobileAppDeviceIds = unordered(OptionalInt64, 'mad', 6);
  devices = list(SipPhone, 'devices', 7);
  entityDisplays = list(EntityDisplay, 'entityDisplays', 8);
  supportsDtlsReset = bool('sdr', 9);
  videoAllowed = bool('va', 10);
  /** Both at the same time. */
  videoAndScreenAllowed = bool('vs', 11);
  dataAllowed = bool('da', 12);
}

export class GuestCallSubscribeQueryContent extends Message {
  static override className = 'GuestCallSubscribeQueryContent';
  static override wireOrder = [2, 4, 5, 6, 9];

  userAgent = text('userAgent', 2);
  displayName = text('displayName', 9);
  videoCodecSupport = text('videoCodecSupport', 4);
  videoCodecSupportSend = text('videoCodecSupportSend', 5);
  videoCodecSupportRecv = text('videoCodecSupportRecv', 6);
}

export class GuestCallSubscribeResponse extends Message {
  static override className = 'GuestCallSubscribeResponse';

  loginId = text('loginId', 2);
  registeredDeviceId = text('registeredDeviceId', 3);
}

/** Calls from one of the registered devices. */
export class Invite extends Message {
  static override className = 'Invite';

  loginId = text('loginId', 2);
  deviceId = optionalInt64('deviceId', 3);
  sourceRouteId = optionalInt64('sourceRouteId', 4);
  targetNumber = text('targetNumber', 5);
  sdp = text('sdp', 6);
  streamDescriptorPerMid = map(StreamDescriptor, 'streamDescriptorPerMid', 7);
  callJustification = text('callJustification', 8);
}

export class GuestInvite extends Message {
  static override className = 'GuestInvite';

  loginId = text('loginId', 2);
  registeredDeviceId = text('registeredDeviceId', 3);
  sdp = text('sdp', 4);
  streamDescriptorPerMid = map(StreamDescriptor, 'streamDescriptorPerMid', 5);
}

/** Tells the server where to wake an app on a phone, and which status to show for the user meanwhile. */
export class PushRegistrationQueryContent extends Message {
  static override className = 'PushRegistrationQueryContent';

  pushService = text('pushService', 2);
  branding = text('branding', 3);
  remove = bool('remove', 4);
  standardPushUrl = text('standardPushUrl', 5);
  voipPushUrl = text('voipPushUrl', 6);
  pushStatus = one(UserChatStatus, 'pushStatus', 7);
  pushStatusMessage = text('pushStatusMessage', 8);
  pushMissedCallsDnd = optionalBool('pushMissedCallsDnd', 9);
  deviceIds = unordered(OptionalInt64, 'deviceIds', 10);
  badgeCountVoiceBoxFax = bool('badgeCountVoiceBoxFax', 11);
  pushMfaCodes = bool('pushMfaCodes', 12);
  androidSupportsMissedCallDataNotification = bool('androidSupportsMissedCallDataNotification', 13);
  localChatStatus = bool('localChatStatus', 14);
}

export class PushRegistrationResponse extends Message {
  static override className = 'PushRegistrationResponse';

  registeredDevices = unordered(OptionalInt64, 'registeredDevices', 2);
  unregisteredDevices = unordered(OptionalInt64, 'unregisteredDevices', 3);
}

contents({
  300: CallParties,
  301: CallSignal,
  302: CallSendQueryContent,
  303: CallSendResponse,
  304: CallSubscribeQueryContent,
  305: CallSubscribeResponse,
  306: GuestCallSubscribeQueryContent,
  307: GuestCallSubscribeResponse,
  308: Invite,
  309: GuestInvite,
  310: PushRegistrationQueryContent,
  311: PushRegistrationResponse,
});
