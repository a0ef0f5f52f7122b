/** The user's own telephony settings as the server sends them; telephony-settings-updates.ts changes them. */
import {
  bool,
  contents,
  date,
  enumeration,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  text,
  unordered,
} from '../codec/fields';
import { EntityDisplay } from './data-access';
import { Device } from './devices';
import { RouteNumberContext, RouteSettings } from './routes';
import { SoundFile } from './sound-files';

export type AutomaticCallbackActionMode = MemberOf<typeof AutomaticCallbackActionMode>;
export const AutomaticCallbackActionMode = enumeration('AutomaticCallbackActionMode', [
  'Auto',
  'OnBusy',
  'OnIdle',
  'OnTime',
]);

/** What can differ from the selected profile. */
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

/** Whose settings a node holds: the user's on every device, or those of one kind of client. */
export type UserSettingNodeType = MemberOf<typeof UserSettingNodeType>;
export const UserSettingNodeType = enumeration('UserSettingNodeType', ['User', 'Client']);

export class VoipSettingsInfoRequest extends Message {
  static override className = 'VoipSettingsInfoRequest';

  /** 0 stands for the user. */
  personId = int64('personId', 2);
  /** These bring messages of their own on the same subscription. */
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
  /** Shown to others while do-not-disturb is on. */
  message = text('message', 8);
  /** Something was changed since the profile was loaded. */
  statusModified = bool('statusModified', 9);
  activeRouteId = int64('activeRouteId', 10);
  activeRouteNumberContext = one(RouteNumberContext, 'nc', 11);
  activeRouteDialoutDeviceIds = list(OptionalInt64, 'activeRouteDialoutDeviceIds', 12);
  teamInfos = list(TeamInfo, 'teamInfos', 13);
  routeSettings = list(RouteSettings, 'routeSettings', 14);
  devices = list(Device, 'devices', 15);
  groupDevices = list(Device, 'gd', 16);
  sipClientOnlineStatuses = list(SipClientOnlineStatus, 'sipClientOnlineStatuses', 17);
  /** What exactly was changed. */
  statusChanges = list(StatusChangedField, 'statusChanges', 18);
  referenced = list(EntityDisplay, 'referenced', 19);
}

/** A named set of settings that can be loaded in one step. */
export class VoipProfile extends Message {
  static override className = 'VoipProfile';

  id = int64('id', 2);
  /** The stored profile; saving and deleting mean this one. */
  originalId = int64('originalId', 3);
  name = text('name', 4);
  /** A code that loads the profile from any phone. */
  quickDial = text('quickDial', 5);
  statusIcon = one(StatusIconType, 'statusIcon', 6);
}

/** Whether the user takes the calls of a team, and on which devices. */
export class TeamInfo extends Message {
  static override className = 'TeamInfo';
  static override wireOrder = [4, 5, 2, 3, 6];

  teamId = int64('teamId', 2);
  bookedIn = bool('bookedIn', 3);
  bookingAllowed = bool('bookingAllowed', 4);
  bookedDevices = list(Int64, 'bookedDevices', 5);
  bookableDevices = list(Int64, 'bookableDevices', 6);
}

/** The state of a line at an outside provider. */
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

/** What can ring, and which of it the user has uploaded. */
export class NotificationSoundsResponse extends Message {
  static override className = 'NotificationSoundsResponse';

  soundFiles = list(SoundFile, 'so', 2);
  userNotificationSoundIds = unordered(OptionalInt64, 'uns', 3);
  userNotificationSounds = list(UserNotificationSound, 'us', 4);
  referenced = list(EntityDisplay, 'ed', 5);
}

/** What is to be counted. */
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

  /** Calls up to then have been seen. */
  markCallsDate = date('markCallsDate', 2);
  markVoiceBoxMessageIds = list(Int64, 'markVoiceBoxMessageIds', 3);
  markFaxMessageIds = list(Int64, 'markFaxMessageIds', 4);
}

/** Has the server call somebody back by itself, such as when their line is free. */
export class SetAutomaticCallbackActionRequest extends Message {
  static override className = 'SetAutomaticCallbackActionRequest';

  mode = one(AutomaticCallbackActionMode, 'mo', 2);
  sourceDeviceId = int64('sd', 3);
  thisDevice = bool('td', 4);
  sourceRouteId = int64('sr', 5);
  sourcePersonId = int64('sp', 6);
  target = text('ta', 7);
  /** For `OnTime`, in milliseconds. */
  scheduleTime = int64('ti', 8);
}

contents({
  262: VoipSettingsInfoRequest,
  263: VoipSettingsInfoResponse,
  264: NotificationSoundsResponse,
  265: VoipMissedAndUnreadInfoRequest,
  266: VoipMissedAndUnreadInfoResponse,
  267: VoipMarkSeenRequest,
  268: SetAutomaticCallbackActionRequest,
});
