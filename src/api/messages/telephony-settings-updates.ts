/**
 * Each changes one thing in a person's telephony settings; the new state arrives on the subscription of
 * telephony-settings.ts.
 */
import {
  bool,
  contents,
  enumeration,
  family,
  int64,
  list,
  type MemberOf,
  Message,
  mapById,
  one,
  optionalInt64,
  text,
} from '../codec/fields';
import { DndUpdate } from './call-actions';
import { FieldErrors } from './data-access';
import { Route, RouteDeviceDndUpdate, RouteDndUpdate } from './routes';

export type ProfileSaveType = MemberOf<typeof ProfileSaveType>;
export const ProfileSaveType = enumeration('ProfileSaveType', ['SaveExisting', 'SaveNew', 'Delete']);

export type UpdateReworkingType = MemberOf<typeof UpdateReworkingType>;
export const UpdateReworkingType = enumeration('UpdateReworkingType', ['Extend', 'Stop']);

export class VoipSettingsUpdateRequest extends Message {
  static override className = 'VoipSettingsUpdateRequest';
  static override tag = { t: 'VoipSettingsUpdateRequest' };

  /** 0 stands for the user. */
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

/** Makes another line the one that the user calls with. */
export class VoipSettingsUpdateActiveRouteRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateActiveRouteRequest';

  activeRouteId = int64('activeRouteId', 2);
  resetDialout = bool('resetDialout', 3);
}

export class VoipSettingsUpdateRouteRedirectRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateRouteRedirectRequest';

  routes = list(Route, 'routes', 2);
}

/** Books a device into a team or out of it. */
export class VoipSettingsUpdateTeamDevicesRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateTeamDevicesRequest';

  deviceId = int64('deviceId', 2);
  teamId = int64('teamId', 3);
  add = bool('add', 4);
}

/** The time that an agent has after a call. */
export class VoipSettingsUpdateReworkingRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateReworkingRequest';

  updateReworking = one(UpdateReworkingType, 'updateReworking', 2);
}

/** Changes only what a flag in front of it says. */
export class VoipSettingsUpdateAnsweringMachineMessageRequest extends VoipSettingsUpdateRequest {
  static override className = 'VoipSettingsUpdateAnsweringMachineMessageRequest';

  deviceId = int64('di', 2);
  setMessage = bool('sm', 3);
  /** An uploaded greeting; or else `soundFileId`. */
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

/** Switches a line at an outside provider on or off. */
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
  /** By the id of the line or device that they belong to. */
  fieldErrorsById = mapById(FieldErrors, 'fieldErrorsById', 4);
}

family(
  VoipSettingsUpdateRequest,
  {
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
  },
  { standsAlone: false },
);

contents({ 260: VoipSettingsUpdateRequest, 261: VoipSettingsUpdateResponse });
