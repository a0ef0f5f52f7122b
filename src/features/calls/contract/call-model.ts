import type {
  ActiveCall,
  CallParticipant,
  CallParty,
  CallStatus,
  Data,
  EntityId,
  ParticipantStatus,
} from '#api/contract/messages';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';
import type { AddressbookEntry } from '#host/contract/addressbooks';
import type { CallActionInfo } from '../model/action-info';

export type CallState = 'Ringing' | 'Open' | 'Hold' | 'Ended';

/** One party of a call as screens show it. */
export interface ParticipantDisplay {
  readonly callId?: string;
  readonly dialogId?: string;
  readonly status?: ParticipantStatus;
  readonly me: boolean;
  readonly caller: boolean;
  readonly openEndPointIds: readonly string[];

  readonly displayName?: string;
  readonly imageUrl?: string;
  readonly externalNumber?: string;
  readonly internalNumber?: string;
  readonly countryDisplay?: string;
  readonly regionDisplay?: string;
  readonly anonymous: boolean;
  readonly internal: boolean;
  readonly vip: boolean;

  readonly routeId?: EntityId;
  readonly routeInfo?: string;
  readonly showRoute: boolean;

  readonly deviceIds: readonly EntityId[];
  readonly displayDeviceId?: EntityId;
  readonly showDevice: boolean;

  readonly personIds: readonly number[];
  readonly displayPersonId?: number;
  readonly showPerson: boolean;

  readonly companyId?: number;
  readonly displayCompanyId?: number;
  readonly showCompany: boolean;

  /** The server's record, when the party comes from there. */
  readonly pvxParticipant?: Data<CallParticipant>;
  readonly webRtcParticipant?: Data<CallParty>;
  /** Who was called first, when the call was diverted. */
  readonly initialCallee?: ParticipantDisplay;

  /** The local address book's entry that gave the name. */
  readonly addressbookEntry?: Pick<AddressbookEntry, 'companyName'>;
  readonly addressbookName?: string;
}

/** One call as the user sees it, merged from the server's records and this client's own leg. */
export interface Call {
  readonly callId: string;
  readonly webrtcCallId?: number;
  readonly callScreenCallId?: string;
  readonly conferenceId?: string;

  readonly status: CallStatus;
  readonly state: CallState;
  readonly callActionInfo: CallActionInfo;
  readonly silenced: boolean;
  readonly localHold: boolean;

  /** `Source`: the user placed the call. */
  readonly personalCallDirection?: 'Source' | 'Target';
  readonly caller?: ParticipantDisplay;
  readonly callee?: ParticipantDisplay;
  readonly forwarder?: ParticipantDisplay;
  readonly otherInitial?: ParticipantDisplay;
  /** The server's records of this call. */
  readonly calls: readonly Data<ActiveCall>[];

  readonly onThisDevice: boolean;
  readonly isWebRtcCall: boolean;
  readonly isActiveWebRtcCall: boolean;
  readonly sendingVideo: boolean;
  readonly receivingVideo: boolean;
  readonly sharingScreen: boolean;
  readonly receivingScreen: boolean;

  /** Local minus server clock, in milliseconds. */
  readonly serverTimeDelta: number;
  /** On the server's clock; 0 while the call runs. */
  readonly closeTime: number;
  // On the local clock, and 0 until it happens.
  readonly startClientTime: number;
  readonly openClientTime: number;
  readonly endClientTime: number;
  readonly closeReason?: CallCloseReason;
}

export interface CallList {
  readonly serverTime: number;
  readonly localTime: number;
  readonly calls: readonly Call[];
}

export { type CallActionInfo, noActions } from '../model/action-info';
export {
  callComparison,
  callHasCallId,
  callType,
  canSilenceRingingCall,
  createCall,
  isFax,
  isTalking,
  markClosed,
  otherParty,
  ownParty,
  wentOn,
} from '../model/call';
export { ConferenceCallHelper, callParticipants } from '../model/conference';
export { createParty, fromParty as partyOfWebRtc, type Viewer } from '../model/party';
export { canDissolveConference, canEndConference } from '../rules/end-conference';
export { isCallVisible } from '../rules/visibility';
