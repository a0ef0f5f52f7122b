import type { DndUpdate } from '#api/messages/call-actions';
import type { Route, RouteDeviceDndUpdate, RouteDndUpdate } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type {
  ProfileSaveType,
  UpdateReworkingType,
  VoipSettingsUpdateResponse,
} from '#api/messages/telephony-settings-updates';

export interface DndUpdates {
  readonly global?: DndUpdate;
  readonly lines?: readonly RouteDndUpdate[];
  readonly devices?: readonly RouteDeviceDndUpdate[];
}

export interface ProfileChange {
  readonly saveType: ProfileSaveType;
  /** What is left out stays as it is. */
  readonly name?: string;
  readonly quickDial?: string;
}

/**
 * Changes the telephony settings on the server, one after the other. Person 0 is the user. Where the server wants to hear
 * again what else holds, a change is laid over what those before it have left. What is refused fails with a reason that
 * can be shown; what only concerns fields fails with the server's answer, which names them.
 */
export abstract class VoipSettingsUpdateService {
  /** Also changes whether a second call may knock; `errorKey` is what is said when it fails. */
  abstract setDnd(
    personId: number,
    updatesFor: (now: VoipSettingsInfoResponse) => DndUpdates,
    errorKey?: string,
  ): Promise<void>;

  abstract loadProfile(personId: number, profileId: number): Promise<void>;
  /** The messages in its errors are codes, as in those of all forms. */
  abstract saveProfile(
    personId: number,
    profileId: number,
    change: ProfileChange,
  ): Promise<VoipSettingsUpdateResponse>;

  /** What changes in each line, by its id. */
  abstract updateRoutes(personId: number, changes: ReadonlyMap<number, Partial<Route>>): Promise<void>;
  /** Tells the user itself when it fails. */
  abstract updateActiveRoute(routeId: number, personId?: number): Promise<void>;
  abstract updateTeamDevices(personId: number, deviceId: number, teamId: number, add: boolean): Promise<void>;
  abstract updateReworking(personId: number, type: UpdateReworkingType): Promise<void>;

  /** The number that a device outside stands for. */
  abstract updateBridgeDevice(deviceId: number, targetNumber: string): Promise<void>;
  /** Whether the server takes calls from another provider. */
  abstract updateSipClient(deviceId: number, online: boolean): Promise<void>;

  abstract updateAnsweringMachinePin(deviceId: number, pin: string): Promise<VoipSettingsUpdateResponse>;
  /** The greeting has been uploaded as a document. */
  abstract updateAnsweringMachineAnnouncement(
    deviceId: number,
    documentId: number,
  ): Promise<VoipSettingsUpdateResponse>;

  /** A sound of the user's own, from an uploaded file; it can then be chosen on all devices. */
  abstract createNotificationSound(mimeDocumentId: number, name: string): Promise<void>;
  abstract deleteNotificationSound(soundId: number): Promise<void>;
}
