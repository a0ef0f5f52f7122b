/** What the server does besides keeping entities. */
import { isA, isBoolean, isEmpty, isText } from '../contract/api-client';
import { type Content, QueryBuilder } from '../contract/envelope';
import { ActiveCallsListResponse, ResolvedPhoneNumber } from '../messages/active-calls';
import {
  CallActionConferenceCallResponse,
  CallActionConnectCallsResponse,
  CallActionErrorResponse,
  CallActionForwardCallResponse,
  CallActionHangupResponse,
  CallActionInitiateCallResponse,
  CallActionLiveTranscribeResponse,
  CallActionMuteResponse,
  CallActionPickupCallResponse,
  CallActionRecordResponse,
  CallActionRenegotiateResponse,
} from '../messages/call-action-responses';
import { CallSettingsResponse } from '../messages/call-actions';
import { CallHistoryActionResponse, CallHistoryListResponse } from '../messages/call-history';
import {
  CallSendResponse,
  CallSignal,
  CallSubscribeResponse,
  GuestCallSubscribeResponse,
  PushRegistrationResponse,
} from '../messages/call-signals';
import { AutomaticCallbackRequestsResponse, BusyReworkingResponse } from '../messages/callbacks';
import { ChatMessage, ChatMessageDeleted, ChatMessageUpdate } from '../messages/chat-messages';
import { ChatSubscribeResponse, ChatUploadSlotResponse } from '../messages/chat-rooms';
import { ChatResolveJidResponse, ChatSendMessageResponseContent } from '../messages/chat-sending';
import { Pvx2ClientUpdateInfoResponse } from '../messages/client-updates';
import { VcardScannerResponse } from '../messages/contacts';
import { OutgoingFaxHistoryListResponse } from '../messages/outgoing-faxes';
import { DevicePhoneStatusList, PersonPhoneStatusList, RoutePhoneStatusList } from '../messages/phone-status';
import { PresenceUpdate } from '../messages/presence';
import {
  NotificationSoundsResponse,
  VoipMissedAndUnreadInfoResponse,
  VoipSettingsInfoResponse,
} from '../messages/telephony-settings';
import { VoipSettingsUpdateResponse } from '../messages/telephony-settings-updates';
import {
  RouteBuddyListResponse,
  RouteBuddyListUpdateResponse,
  UserSettingNodeResponse,
  UserSettingNodeUpdateResponse,
} from '../messages/user-lists';
import { ClientService } from './client-service';

const isActionAnswer = isA(
  CallActionErrorResponse,
  CallActionInitiateCallResponse,
  CallActionHangupResponse,
  CallActionPickupCallResponse,
  CallActionForwardCallResponse,
  CallActionConnectCallsResponse,
  CallActionConferenceCallResponse,
  CallActionMuteResponse,
  CallActionRecordResponse,
  CallActionLiveTranscribeResponse,
  CallActionRenegotiateResponse,
);

const faxHistory = '/voip/outgoingFaxMessage/history';

/** The calls that the server switches, and what it does with them for the user. */
export class CallClientService extends ClientService {
  readonly name = 'CallClientService';
  readonly observeActiveCalls = this.observed('/call/list', isA(ActiveCallsListResponse));
  readonly act = this.single('/call/action', isActionAnswer);

  readonly requestCallHistory = this.single('/call/history', isA(CallHistoryListResponse));
  readonly observeRequestCallHistory = this.observed('/call/history', isA(CallHistoryListResponse));
  /** For a call that runs or is over. */
  readonly saveCallJournal = this.single('/call/journal', isEmpty);
  /** Marks, deletes or assigns what belongs to a past call. */
  readonly actOnHistory = this.single('/call/history/action', isA(CallHistoryActionResponse));
  readonly requestOutgoingFaxHistory = this.single(faxHistory, isA(OutgoingFaxHistoryListResponse));
  readonly observeRequestOutgoingFaxHistory = this.observed(faxHistory, isA(OutgoingFaxHistoryListResponse));
}

export class TelephoneNumberClientService extends ClientService {
  readonly name = 'TelephoneNumberClientService';
  readonly resolve = this.single('/voip/telephoneNumberService', isA(ResolvedPhoneNumber));
}

export class CallErrorReportClientService extends ClientService {
  readonly name = 'CallErrorReportClientService';
  readonly sendErrorReport = this.single('/voip/errorReport', isText);
}

/** Places for files that are sent in chats. */
export class ChatClientService extends ClientService {
  readonly name = 'ChatClientService';
  readonly requestChatUploadSlot = this.single('/chat/uploadSlot', isA(ChatUploadSlotResponse));
  readonly deleteChatUploadSlot = this.single('/chat/uploadSlot/delete', isBoolean);
}

const guestChat = '/chat/guest/subscribe';
const guestSend = '/chat/guest/send';
const isChatNews = isA(
  ChatSubscribeResponse,
  PresenceUpdate,
  ChatMessage,
  ChatMessageUpdate,
  ChatMessageDeleted,
);

export class GuestChatClientService extends ClientService {
  readonly name = 'GuestChatClientService';
  readonly chat = this.single(guestChat, isChatNews);
  readonly observeChat = this.observed(guestChat, isChatNews);
  readonly sendMessage = this.single(guestSend, isA(ChatSendMessageResponseContent));
  readonly sendPresence = this.single(guestSend, isEmpty);
  readonly resolveJid = this.single(guestSend, isA(ChatResolveJidResponse));
  readonly joinChatRoom = this.single(guestSend, isEmpty);
}

const personStatus = '/chat/phonestatus';
const routeStatus = '/call/routestatus';
const deviceStatus = '/call/devicestatus';

/** Who is on the phone. */
export class PresenceClientService extends ClientService {
  readonly name = 'PresenceClientService';
  readonly personPhoneStatus = this.single(personStatus, isA(PersonPhoneStatusList));
  readonly observePersonPhoneStatus = this.observed(personStatus, isA(PersonPhoneStatusList));
  readonly bidiObservePersonPhoneStatus = this.bidirectional(personStatus, isA(PersonPhoneStatusList));
  readonly routePhoneStatus = this.single(routeStatus, isA(RoutePhoneStatusList));
  readonly observeRoutePhoneStatus = this.observed(routeStatus, isA(RoutePhoneStatusList));
  readonly bidiObserveRoutePhoneStatus = this.bidirectional(routeStatus, isA(RoutePhoneStatusList));
  readonly devicePhoneStatus = this.single(deviceStatus, isA(DevicePhoneStatusList));
  readonly observeDevicePhoneStatus = this.observed(deviceStatus, isA(DevicePhoneStatusList));
  readonly bidiObserveDevicePhoneStatus = this.bidirectional(deviceStatus, isA(DevicePhoneStatusList));
}

export class PushClientService extends ClientService {
  readonly name = 'PushClientService';
  readonly register = this.single('/push/register', isA(PushRegistrationResponse));
}

const routeBuddies = '/access/routeBuddy/query';
const isRouteBuddies = isA(RouteBuddyListResponse, RoutePhoneStatusList);

export class RouteBuddyListClientService extends ClientService {
  readonly name = 'RouteBuddyListClientService';
  readonly update = this.single('/access/routeBuddy/update', isA(RouteBuddyListUpdateResponse));

  routeBuddyList(content: Content) {
    return this.api.simplePromiseAggregate(isRouteBuddies, QueryBuilder.query(routeBuddies, content));
  }

  observeRouteBuddyList(content: Content) {
    return this.api.simpleObserve(isRouteBuddies, QueryBuilder.subscribe(routeBuddies, content));
  }

  observeAggregateRouteBuddyList(content: Content) {
    return this.api.simpleObserveAggregate(isRouteBuddies, QueryBuilder.subscribe(routeBuddies, content));
  }
}

const settings = '/access/userSettingsNodes/query';

export class SettingsClientService extends ClientService {
  readonly name = 'SettingsClientService';
  readonly update = this.single('/access/userSettingsNodes/update', isA(UserSettingNodeUpdateResponse));
  readonly settings = this.single(settings, isA(UserSettingNodeResponse));
  readonly observeSettings = this.observed(settings, isA(UserSettingNodeResponse));
  readonly bidiObserveSettings = this.bidirectional(settings, isA(UserSettingNodeResponse));
}

export class VcardScannerClientService extends ClientService {
  readonly name = 'VcardScannerClientService';
  readonly scan = this.single('/access/vcardScanner/query', isA(VcardScannerResponse));
}

/** Whether this client may update itself now, or when to ask again. */
export class Pvx2ClientUpdateInfoClientService extends ClientService {
  readonly name = 'Pvx2ClientUpdateInfoClientService';
  readonly info = this.single('/misc/pvx2ClientUpdateInfo', isA(Pvx2ClientUpdateInfoResponse));
}

const voipSettings = '/voip/settings';
const isVoipSettingsNews = isA(
  VoipSettingsInfoResponse,
  RoutePhoneStatusList,
  BusyReworkingResponse,
  CallSettingsResponse,
  NotificationSoundsResponse,
  AutomaticCallbackRequestsResponse,
);

/** The lines, devices and profiles of a person, and how each of them is set. */
export class VoipSettingsClientService extends ClientService {
  readonly name = 'VoipSettingsClientService';
  readonly observeInfo = this.observed(voipSettings, isVoipSettingsNews);
  readonly update = this.single(voipSettings, isA(VoipSettingsUpdateResponse));
  /** Whoever stops listening takes the request back, if it still waits for a connection. */
  readonly observeUpdate = (request: Content) =>
    this.api.simpleObserveSingleResponse(
      isA(VoipSettingsUpdateResponse),
      QueryBuilder.query(voipSettings, request),
    );
}

const missedAndUnread = '/voip/missedAndUnread';

export class VoipMissedAndUnreadClientService extends ClientService {
  readonly name = 'VoipMissedAndUnreadClientService';
  readonly requestMissedVoip = this.single(missedAndUnread, isA(VoipMissedAndUnreadInfoResponse));
  readonly observeRequestMissedVoip = this.observed(missedAndUnread, isA(VoipMissedAndUnreadInfoResponse));
  readonly markSeenVoip = this.single(missedAndUnread, isBoolean);
}

const isCallNews = isA(CallSubscribeResponse, CallSignal);
const isGuestCallNews = isA(GuestCallSubscribeResponse, CallSignal);

export class WebRtcClientService extends ClientService {
  readonly name = 'WebRtcClientService';
  readonly invite = this.single('/call/send', isA(CallSendResponse));
  readonly send = this.single('/call/send', isA(CallSendResponse));
  readonly requestCalls = this.single('/call/subscribe', isCallNews);
  readonly observeRequestCalls = this.observed('/call/subscribe', isCallNews);
  readonly requestGuestCalls = this.single('/guest/call/subscribe', isGuestCallNews);
  readonly observeRequestGuestCalls = this.observed('/guest/call/subscribe', isGuestCallNews);
}
