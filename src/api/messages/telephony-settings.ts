import {
  bool,
  contents,
  date,
  enumeration,
  family,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  mapById,
  one,
  optionalInt64,
  text,
  unordered,
} from '../codec/fields';
import { DndUpdate } from './call-actions';
import { EntityDisplay, FieldErrors } from './data-access';
import { Device } from './devices';
import {
  Route,
  RouteDeviceDndUpdate,
  RouteDndUpdate,
  RouteNumberContext,
  RouteSettings,
  SoundFile,
} from './routes';

export type AutomaticCallbackActionMode = MemberOf<typeof AutomaticCallbackActionMode>;
export const AutomaticCallbackActionMode = enumeration('AutomaticCallbackActionMode', [
  'Auto',
  'OnBusy',
  'OnIdle',
  'OnTime',
]);

export type ProfileSaveType = MemberOf<typeof ProfileSaveType>;
export const ProfileSaveType = enumeration('ProfileSaveType', ['SaveExisting', 'SaveNew', 'Delete']);

export type StatusField = MemberOf<typeof StatusField>;
export const StatusField = enumeration('StatusField', [
  'Name',
  'Message',
  'Icon',
  'Dnd',
  'BusyWhileTalking',
  'ActiveVoipRoute',
  'DialoutDeviceId',
  'DialoutNumberActive',
  'DialoutNumber',
  'PushChatStatus',
  'PushChatStatusMessage',
  'QuickDialNumber',
  'OriginalId',
  'Deleted',
  'Added',
  'NextDestination',
  'BusyDestination',
  'DndDestination',
  'UnavailableDestination',
  'NextRouteMsecs',
  'NextAnsweringMachine',
  'BusyAnsweringMachine',
  'BusyWait',
  'DndWait',
  'DndAnsweringMachine',
  'UnavailableAnsweringMachine',
  'RedirectInternalCalls',
  'RedirectExternalCalls',
  'RedirectToSource',
  'IgnoreInternalDnd',
  'IgnoreExternalDnd',
  'IgnoreVipDnd',
  'NeverIgnoreBusyWhileTalking',
  'Content',
  'Person',
]);

export type StatusIconType = MemberOf<typeof StatusIconType>;
export const StatusIconType = enumeration('StatusIconType', ['Available', 'Dnd', 'Redirect', 'Closed']);

export type UpdateReworkingType = MemberOf<typeof UpdateReworkingType>;
export const UpdateReworkingType = enumeration('UpdateReworkingType', ['Extend', 'Stop']);

export type UserSettingNodeType = MemberOf<typeof UserSettingNodeType>;
export const UserSettingNodeType = enumeration('UserSettingNodeType', ['User', 'Client']);

export class VoipSettingsUpdateRequest extends Message {
  static override className = 'VoipSettingsUpdateRequest';

  personId = int64('personId', 15);
}

export class VoipSettingsDndUpdateRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsDndUpdateRequest';

  globalDndUpdate = one(DndUpdate, 'globalDndUpdate', 2);
  routeDndUpdates = list(RouteDndUpdate, 'routeDndUpdates', 3);
  routeDeviceDndUpdates = list(RouteDeviceDndUpdate, 'routeDeviceDndUpdates', 4);
}

export class VoipSettingsProfileLoadRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsProfileLoadRequest';

  loadProfileId = int64('loadProfileId', 2);
}

export class VoipSettingsProfileSaveRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsProfileSaveRequest';

  profileSaveType = one(ProfileSaveType, 'profileSaveType', 2);
  saveProfileId = int64('saveProfileId', 3);
  saveProfileName = text('saveProfileName', 4);
  saveProfileQuickdial = text('saveProfileQuickdial', 5);
}

export class VoipSettingsUpdateActiveRouteRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateActiveRouteRequest';

  activeRouteId = int64('activeRouteId', 2);
  resetDialout = bool('resetDialout', 3);
}

export class VoipSettingsUpdateRouteRedirectRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateRouteRedirectRequest';

  routes = list(Route, 'routes', 2);
}

export class VoipSettingsUpdateTeamDevicesRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateTeamDevicesRequest';

  deviceId = int64('deviceId', 2);
  teamId = int64('teamId', 3);
  add = bool('add', 4);
}

export class VoipSettingsUpdateReworkingRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateReworkingRequest';

  updateReworking = one(UpdateReworkingType, 'updateReworking', 2);
}

export class VoipSettingsUpdateAnsweringMachineMessageRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateAnsweringMachineMessageRequest';

  deviceId = int64('di', 2);
  setMessage = bool('sm', 3);
  documentId = int64('doc', 4);
  soundFileId = int64('si', 5);
  setPin = bool('sp', 6);
  pin = text('pin', 7);
  setEmail = bool('se', 8);
  email = text('email', 9);
}

export class VoipSettingsUpdateBridgeDeviceRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateBridgeDeviceRequest';

  deviceId = int64('deviceId', 2);
  setTargetNumber = bool('setTargetNumber', 3);
  targetNumber = text('targetNumber', 4);
}

export class VoipSettingsUpdateSipClientRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateSipClientRequest';

  deviceId = int64('deviceId', 2);
  setOnlineStatus = bool('setOnlineStatus', 3);
  onlineStatus = bool('onlineStatus', 4);
}

export class VoipSettingsCreateUserNotificationSoundRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsCreateUserNotificationSoundRequest';

  mimeDocumentId = int64('mimeDocumentId', 2);
  name = text('name', 3);
}

export class VoipSettingsUpdateUserNotificationSoundRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateUserNotificationSoundRequest';

  userNotificationSoundId = optionalInt64('userNotificationSoundId', 2);
  mimeDocumentId = optionalInt64('mimeDocumentId', 3);
  name = text('name', 4);
}

export class VoipSettingsDeleteUserNotificationSoundRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsDeleteUserNotificationSoundRequest';

  userNotificationSoundId = int64('userNotificationSoundId', 2);
}

export class VoipSettingsUpdateResponse extends Message {
  static override className = 'VoipSettingsUpdateResponse';

  success = bool('success', 2);
  globalErrors = one(FieldErrors, 'globalErrors', 3);
  fieldErrorsById = mapById(FieldErrors, 'fieldErrorsById', 4);
}

export class VoipSettingsInfoRequest extends Message {
  static override className = 'VoipSettingsInfoRequest';

  personId = int64('personId', 2);
  subscribeForBusyReworking = bool('br', 3);
  subscribeForCallSettings = bool('cs', 4);
  subscribeForNotificationSounds = bool('ns', 5);
  onlySendUpdates = bool('ou', 6);
  statusChanges = bool('sc', 7);
  subscribeForAutomaticCallbackRequests = bool('cb', 8);
}

export class VoipSettingsInfoResponse extends Message {
  static override className = 'VoipSettingsInfoResponse';

  personId = int64('personId', 2);
  profiles = list(VoipProfile, 'profiles', 3);
  selectedProfileId = int64('selectedProfileId', 4);
  editProfilesAllowed = bool('editProfilesAllowed', 5);
  dnd = bool('dnd', 6);
  busyWhileTalking = bool('busyWhileTalking', 7);
  message = text('message', 8);
  statusModified = bool('statusModified', 9);
  activeRouteId = int64('activeRouteId', 10);
  activeRouteNumberContext = one(RouteNumberContext, 'nc', 11);
  activeRouteDialoutDeviceIds = list(Int64, 'activeRouteDialoutDeviceIds', 12);
  teamInfos = list(TeamInfo, 'teamInfos', 13);
  routeSettings = list(RouteSettings, 'routeSettings', 14);
  devices = list(Device, 'devices', 15);
  groupDevices = list(Device, 'gd', 16);
  sipClientOnlineStatuses = list(SipClientOnlineStatus, 'sipClientOnlineStatuses', 17);
  statusChanges = list(StatusChangedField, 'statusChanges', 18);
  referenced = list(EntityDisplay, 'referenced', 19);
}

export class VoipProfile extends Message {
  static override className = 'VoipProfile';

  id = int64('id', 2);
  originalId = int64('originalId', 3);
  name = text('name', 4);
  quickDial = text('quickDial', 5);
  statusIcon = one(StatusIconType, 'statusIcon', 6);
}

export class TeamInfo extends Message {
  static override className = 'TeamInfo';
  static override wireOrder = [4, 5, 2, 3, 6];

  teamId = int64('teamId', 2);
  bookedIn = bool('bookedIn', 3);
  bookingAllowed = bool('bookingAllowed', 4);
  bookedDevices = list(Int64, 'bookedDevices', 5);
  bookableDevices = list(Int64, 'bookableDevices', 6);
}

export class SipClientOnlineStatus extends Message {
  static override className = 'SipClientOnlineStatus';
  static override wireOrder = [3, 5, 4, 2, 6];

  deviceId = int64('deviceId', 2);
  online = bool('online', 3);
  message = text('message', 4);
  lastChange = int64('lastChange', 5);
  allowChange = bool('allowChange', 6);
}

export class StatusChangedField extends Message {
  static override className = 'StatusChangedField';

  routeId = int64('routeId', 2);
  deviceId = int64('deviceId', 3);
  settingsNodeName = text('settingsNodeName', 4);
  settingNodeType = one(UserSettingNodeType, 'settingNodeType', 5);
  fieldName = one(StatusField, 'fieldName', 6);
}

export class UserNotificationSound extends Message {
  static override className = 'UserNotificationSound';

  id = int64('id', 2);
  lastModifiedAt = date('lastModifiedAt', 3);
}

export class NotificationSoundsResponse extends Message {
  static override className = 'NotificationSoundsResponse';

  soundFiles = list(SoundFile, 'so', 2);
  userNotificationSoundIds = unordered(Int64, 'uns', 3);
  userNotificationSounds = list(UserNotificationSound, 'us', 4);
  referenced = list(EntityDisplay, 'ed', 5);
}

export class VoipMissedAndUnreadInfoRequest extends Message {
  static override className = 'VoipMissedAndUnreadInfoRequest';
  static override wireOrder = [2, 4, 3];

  queryMissedCalls = bool('queryMissedCalls', 2);
  queryUnreadVoiceBoxMessages = bool('queryUnreadVoiceBoxMessages', 3);
  queryUnreadFaxes = bool('queryUnreadFaxes', 4);
}

export class VoipMissedAndUnreadInfoResponse extends Message {
  static override className = 'VoipMissedAndUnreadInfoResponse';

  calls = int32('calls', 2);
  lastSeenCallDate = date('lastSeenCallDate', 3);
  voiceBoxMessages = int32('voiceBoxMessages', 4);
  faxMessages = int32('faxMessages', 5);
}

export class VoipMarkSeenRequest extends Message {
  static override className = 'VoipMarkSeenRequest';
  static override wireOrder = [4, 3, 2];

  markCallsDate = date('markCallsDate', 2);
  markVoiceBoxMessageIds = list(Int64, 'markVoiceBoxMessageIds', 3);
  markFaxMessageIds = list(Int64, 'markFaxMessageIds', 4);
}

export class SetAutomaticCallbackActionRequest extends Message {
  static override className = 'SetAutomaticCallbackActionRequest';

  mode = one(AutomaticCallbackActionMode, 'mo', 2);
  sourceDeviceId = int64('sd', 3);
  thisDevice = bool('td', 4);
  sourceRouteId = int64('sr', 5);
  sourcePersonId = int64('sp', 6);
  target = text('ta', 7);
  scheduleTime = int64('ti', 8);
}

family(VoipSettingsUpdateRequest, {
  2: VoipSettingsDndUpdateRequest,
  3: VoipSettingsProfileLoadRequest,
  4: VoipSettingsProfileSaveRequest,
  5: VoipSettingsUpdateActiveRouteRequest,
  6: VoipSettingsUpdateRouteRedirectRequest,
  7: VoipSettingsUpdateTeamDevicesRequest,
  8: VoipSettingsUpdateReworkingRequest,
  9: VoipSettingsUpdateAnsweringMachineMessageRequest,
  10: VoipSettingsUpdateBridgeDeviceRequest,
  11: VoipSettingsUpdateSipClientRequest,
  12: VoipSettingsCreateUserNotificationSoundRequest,
  13: VoipSettingsUpdateUserNotificationSoundRequest,
  14: VoipSettingsDeleteUserNotificationSoundRequest,
});

contents({
  260: VoipSettingsUpdateRequest,
  261: VoipSettingsUpdateResponse,
  262: VoipSettingsInfoRequest,
  263: VoipSettingsInfoResponse,
  264: NotificationSoundsResponse,
  265: VoipMissedAndUnreadInfoRequest,
  266: VoipMissedAndUnreadInfoResponse,
  267: VoipMarkSeenRequest,
  268: SetAutomaticCallbackActionRequest,
});
