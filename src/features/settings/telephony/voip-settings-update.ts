import { firstValueFrom, timeout } from 'rxjs';
import type { VoipSettingsClientService } from '#api/clients/functions';
import { ApiClientError, apiClientErrorKey } from '#api/contract/api-client-error';
import type { LoginService } from '#api/contract/login';
import type { DndUpdate } from '#api/messages/call-actions';
import type { Route, RouteDeviceDndUpdate, RouteDndUpdate } from '#api/messages/routes';
import {
  type UpdateReworkingType,
  VoipSettingsCreateUserNotificationSoundRequest,
  VoipSettingsDeleteUserNotificationSoundRequest,
  VoipSettingsDndUpdateRequest,
  VoipSettingsProfileLoadRequest,
  VoipSettingsProfileSaveRequest,
  VoipSettingsUpdateActiveRouteRequest,
  VoipSettingsUpdateAnsweringMachineMessageRequest,
  VoipSettingsUpdateBridgeDeviceRequest,
  type VoipSettingsUpdateRequest,
  VoipSettingsUpdateResponse,
  VoipSettingsUpdateReworkingRequest,
  VoipSettingsUpdateRouteRedirectRequest,
  VoipSettingsUpdateSipClientRequest,
  VoipSettingsUpdateTeamDevicesRequest,
} from '#api/messages/telephony-settings-updates';
import { RejectionReason, type ShownError } from '#foundation/contract/errors';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { errorLines, type NotificationService } from '#ui/frame/contract/notifications';
import type { ExpectedSettings, VoipSettingsInfoService } from '../contract/voip-settings';
import { type ProfileChange, VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { describeDnd, withCleanMessage } from './dnd-updates';
import { telephonyPerson } from './person-telephony';
import { profileErrors } from './profile-errors';

const log = getLogger('VoipSettingsUpdateService');

/** A request that is never answered must not hold up those behind it, nor take effect once it counts as failed. */
const answerMsecs = 30_000;

export class VoipSettingsUpdateServiceImpl extends VoipSettingsUpdateService {
  private readonly queue = PromiseHelper.serialize();
  private readonly loading = new Map<number, number>();
  private readonly changingRoute = new Map<number, number>();

  constructor(
    private readonly client: VoipSettingsClientService,
    private readonly info: Pick<VoipSettingsInfoService, 'expect' | 'settle' | 'voipSettingsInfo'>,
    private readonly login: Pick<LoginService, 'user'>,
    private readonly notifications: Pick<NotificationService, 'publishError'>,
  ) {
    super();
  }

  async setDnd(
    global?: DndUpdate,
    routes: readonly (RouteDndUpdate | undefined)[] = [],
    devices: readonly (RouteDeviceDndUpdate | undefined)[] = [],
    personId = 0,
  ): Promise<void> {
    const request = VoipSettingsDndUpdateRequest.of({
      personId: Math.max(personId, 0),
      globalDndUpdate: global && withCleanMessage(global),
      routeDndUpdates: cleanMessages(routes),
      routeDeviceDndUpdates: cleanMessages(devices),
    });
    try {
      await this.write(request, { titleKey: 'profile.routing.dnd.failed' });
    } catch (error) {
      log.e(`Do not disturb was not changed:${describeDnd(global, routes, devices)}`)();
      throw error;
    }
  }

  loadProfile(personId: number, profileId: number): Promise<void> {
    const request = VoipSettingsProfileLoadRequest.of({ personId, loadProfileId: profileId });
    const expected = { selectedProfileId: profileId };
    return this.writeOnce(this.loading, personId, profileId, expected, 'status.profile.still-loading', () =>
      this.write(request, { titleKey: 'profile.load.failed' }),
    );
  }

  async saveProfile(
    personId: number,
    saveProfileId: number,
    { saveType, name, quickDial }: ProfileChange,
  ): Promise<VoipSettingsUpdateResponse> {
    const errors = saveType === 'Delete' ? undefined : profileErrors(name, quickDial);
    if (errors) throw VoipSettingsUpdateResponse.of({ success: false, globalErrors: errors });
    const request = VoipSettingsProfileSaveRequest.of({
      personId,
      saveProfileId,
      profileSaveType: saveType,
      saveProfileName: name,
      saveProfileQuickdial: quickDial,
    });
    const answer = await this.send(request);
    if (answer.globalErrors?.fieldErrors?.size) throw answer;
    return answer;
  }

  async updateRouteRedirects(personId: number, routes: readonly Route[]): Promise<void> {
    const request = VoipSettingsUpdateRouteRedirectRequest.of({ personId, routes: [...routes] });
    const answer = await this.send(request);
    if (!answer.success) throw answer;
  }

  async updateActiveRoute(routeId: number, personId = 0): Promise<void> {
    if (!(routeId > 0)) return;
    const request = VoipSettingsUpdateActiveRouteRequest.of({ personId, activeRouteId: routeId });
    const expected = { activeRouteId: routeId };
    await this.writeOnce(
      this.changingRoute,
      personId,
      routeId,
      expected,
      'profile.active.route.still-changing',
      async () => {
        try {
          await this.write(request, {});
        } catch (error) {
          this.notifications.publishError(error, { key: 'profile.active.route.failed' });
          throw error;
        }
      },
    );
  }

  async updateTeamDevices(personId: number, deviceId: number, teamId: number, add: boolean): Promise<void> {
    if (!(deviceId > 0)) {
      throw RejectionReason.from(undefined, { titleKey: 'generic.error.noIdsSpecified' });
    }
    const request = VoipSettingsUpdateTeamDevicesRequest.of({ personId, deviceId, teamId, add });
    const { devices = [] } = this.info.voipSettingsInfo.value ?? {};
    const { name } = devices.find(({ id }) => id === deviceId) ?? {};
    await this.write(request, {
      titleKey: 'profile.team.table.device.update.failed',
      titleArgs: name || deviceId,
    });
  }

  updateReworking(personId: number, updateReworking: UpdateReworkingType): Promise<void> {
    const request = VoipSettingsUpdateReworkingRequest.of({ personId, updateReworking });
    return this.write(request, { titleKey: `profile.update.reworking.failed.${updateReworking}` });
  }

  updateBridgeDevice(deviceId: number, targetNumber: string): Promise<void> {
    const request = VoipSettingsUpdateBridgeDeviceRequest.of({
      deviceId,
      setTargetNumber: true,
      targetNumber,
    });
    return this.write(request, { titleKey: 'settings.device.failed' });
  }

  updateSipClient(deviceId: number, onlineStatus: boolean): Promise<void> {
    const request = VoipSettingsUpdateSipClientRequest.of({ deviceId, setOnlineStatus: true, onlineStatus });
    return this.write(request, { titleKey: 'settings.device.failed' });
  }

  updateAnsweringMachinePin(deviceId: number, pin: string): Promise<VoipSettingsUpdateResponse> {
    return this.send(
      VoipSettingsUpdateAnsweringMachineMessageRequest.of({ deviceId, setPin: true, pin: pin.trim() }),
    );
  }

  updateAnsweringMachineAnnouncement(
    deviceId: number,
    documentId: number,
  ): Promise<VoipSettingsUpdateResponse> {
    return this.send(
      VoipSettingsUpdateAnsweringMachineMessageRequest.of({ deviceId, setMessage: true, documentId }),
    );
  }

  createNotificationSound(mimeDocumentId: number, name: string): Promise<void> {
    const request = VoipSettingsCreateUserNotificationSoundRequest.of({ mimeDocumentId, name });
    return this.write(request, { titleKey: 'settings.ownSound.failed' });
  }

  deleteNotificationSound(userNotificationSoundId: number): Promise<void> {
    const request = VoipSettingsDeleteUserNotificationSoundRequest.of({ userNotificationSoundId });
    return this.write(request, { titleKey: 'settings.ownSound.failed' });
  }

  private send(request: VoipSettingsUpdateRequest): Promise<VoipSettingsUpdateResponse> {
    const answer = this.client.observeUpdate(request).pipe(timeout(answerMsecs));
    return this.queue.invoke(async () => {
      try {
        return await firstValueFrom(answer);
      } catch (error) {
        // Whatever else fails has waited in vain.
        throw error instanceof ApiClientError ? error : new ApiClientError('Timeout');
      }
    });
  }

  /** A refusal is a failure, too. */
  private async write(request: VoipSettingsUpdateRequest, shown: ShownError): Promise<void> {
    let reason: RejectionReason | undefined;
    try {
      const answer = await this.send(request);
      if (answer.success) return;
      log.w(`${request.getClassName()} was refused`)();
      const [said] = errorLines(answer);
      reason = RejectionReason.from(undefined, {
        title: said?.msg,
        titleKey: said?.key,
        titleArgs: said?.args,
      });
    } catch (error) {
      log.reason(request.getClassName(), error)();
      const [titleKey, titleArgs] = apiClientErrorKey(error as ApiClientError);
      reason = RejectionReason.from(undefined, { titleKey, titleArgs });
    }
    throw RejectionReason.from(reason, shown);
  }

  /** Asked for twice, it is done once; the user sees the outcome before the server has answered. */
  private async writeOnce(
    pending: Map<number, number>,
    personId: number,
    target: number,
    expected: ExpectedSettings,
    busyKey: string,
    write: () => Promise<void>,
  ): Promise<void> {
    const person = telephonyPerson(personId, this.login);
    if (pending.has(person)) {
      if (pending.get(person) === target) return;
      throw RejectionReason.from(undefined, { titleKey: busyKey });
    }
    pending.set(person, target);
    let success = false;
    try {
      await this.info.expect(person, expected);
      await write();
      success = true;
    } finally {
      pending.delete(person);
      await this.info.settle(person, expected, success);
    }
  }
}

function cleanMessages<T extends RouteDndUpdate | RouteDeviceDndUpdate>(
  updates: readonly (T | undefined)[],
): T[] {
  const copies = updates.flatMap((update) => (update ? [update.deepCopy() as T] : []));
  for (const copy of copies) copy.dndUpdate = copy.dndUpdate && withCleanMessage(copy.dndUpdate);
  return copies;
}
