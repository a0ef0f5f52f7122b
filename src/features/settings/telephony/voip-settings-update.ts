import { firstValueFrom, type Observable, timeout } from 'rxjs';
import type { VoipSettingsClientService } from '#api/clients/functions';
import { ApiClientError, apiClientErrorKey } from '#api/contract/api-client-error';
import type { LoginService } from '#api/contract/login';
import type { Route, RouteDeviceDndUpdate, RouteDndUpdate } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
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
import {
  type DndUpdates,
  type ProfileChange,
  VoipSettingsUpdateService,
} from '../contract/voip-settings-update';
import { newsSince } from '../shared/news';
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
  /** Ends when the server has told what the last change has left. */
  private told = Promise.resolve();

  constructor(
    private readonly client: VoipSettingsClientService,
    private readonly info: Pick<
      VoipSettingsInfoService,
      'expect' | 'settle' | 'voipSettingsInfo' | 'observeVoipSettingsInfo'
    >,
    private readonly login: Pick<LoginService, 'user'>,
    private readonly notifications: Pick<NotificationService, 'publishError'>,
  ) {
    super();
  }

  async setDnd(
    personId: number,
    updatesFor: (now: VoipSettingsInfoResponse) => DndUpdates,
    errorKey = 'profile.routing.dnd.failed',
  ): Promise<void> {
    let updates: DndUpdates = {};
    const requestFor = (now: VoipSettingsInfoResponse) => {
      updates = updatesFor(now);
      return VoipSettingsDndUpdateRequest.of({
        personId: Math.max(personId, 0),
        globalDndUpdate: updates.global && withCleanMessage(updates.global),
        routeDndUpdates: cleanMessages(updates.lines),
        routeDeviceDndUpdates: cleanMessages(updates.devices),
      });
    };
    try {
      await this.write(this.change(personId, requestFor), { titleKey: errorKey });
      await this.told;
    } catch (error) {
      log.e(`Do not disturb was not changed:${describeDnd(updates)}`)();
      throw error;
    }
  }

  loadProfile(personId: number, profileId: number): Promise<void> {
    const request = VoipSettingsProfileLoadRequest.of({ personId, loadProfileId: profileId });
    const expected = { selectedProfileId: profileId };
    return this.writeOnce(this.loading, personId, profileId, expected, 'status.profile.still-loading', () =>
      this.write(this.change(personId, request), { titleKey: 'profile.load.failed' }),
    );
  }

  async saveProfile(
    personId: number,
    saveProfileId: number,
    { saveType, ...change }: ProfileChange,
  ): Promise<VoipSettingsUpdateResponse> {
    const answer = await this.change(personId, ({ profiles = [] }) => {
      const stored = profiles.find(({ id, originalId }) => (originalId || id) === saveProfileId);
      const { name = stored?.name, quickDial = stored?.quickDial } = change;
      const errors = saveType === 'Delete' ? undefined : profileErrors(name, quickDial);
      if (errors) throw VoipSettingsUpdateResponse.of({ success: false, globalErrors: errors });
      return VoipSettingsProfileSaveRequest.of({
        personId,
        saveProfileId,
        profileSaveType: saveType,
        saveProfileName: name,
        saveProfileQuickdial: quickDial,
      });
    });
    if (answer.globalErrors?.fieldErrors?.size) throw answer;
    await this.told;
    return answer;
  }

  async updateRoutes(personId: number, changes: ReadonlyMap<number, Partial<Route>>): Promise<void> {
    const answer = await this.change(personId, ({ routeSettings = [] }) => {
      const routes = routeSettings.flatMap(({ route }) => {
        const change = route && changes.get(route.id);
        return change ? [Object.assign(route.deepCopy(), change)] : [];
      });
      return VoipSettingsUpdateRouteRedirectRequest.of({ personId, routes });
    });
    if (!answer.success) throw answer;
    await this.told;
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
          await this.write(this.send(request), { titleKey: 'profile.active.route.failed' });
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
    await this.write(this.send(request), {
      titleKey: 'profile.team.table.device.update.failed',
      titleArgs: name || deviceId,
    });
  }

  updateReworking(personId: number, updateReworking: UpdateReworkingType): Promise<void> {
    const request = VoipSettingsUpdateReworkingRequest.of({ personId, updateReworking });
    return this.write(this.send(request), { titleKey: `profile.update.reworking.failed.${updateReworking}` });
  }

  updateBridgeDevice(deviceId: number, targetNumber: string): Promise<void> {
    const request = VoipSettingsUpdateBridgeDeviceRequest.of({
      deviceId,
      setTargetNumber: true,
      targetNumber,
    });
    return this.write(this.send(request), { titleKey: 'settings.device.failed' });
  }

  updateSipClient(deviceId: number, onlineStatus: boolean): Promise<void> {
    const request = VoipSettingsUpdateSipClientRequest.of({ deviceId, setOnlineStatus: true, onlineStatus });
    return this.write(this.send(request), { titleKey: 'settings.device.failed' });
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
    return this.write(this.send(request), { titleKey: 'settings.ownSound.failed' });
  }

  deleteNotificationSound(userNotificationSoundId: number): Promise<void> {
    const request = VoipSettingsDeleteUserNotificationSoundRequest.of({ userNotificationSoundId });
    return this.write(this.send(request), { titleKey: 'settings.ownSound.failed' });
  }

  private send(request: VoipSettingsUpdateRequest): Promise<VoipSettingsUpdateResponse> {
    return this.queue.invoke(() => answerOf(this.client.observeUpdate(request)));
  }

  /** What says again what else holds is made once the server has told that. */
  private change(
    personId: number,
    request: VoipSettingsUpdateRequest | ((now: VoipSettingsInfoResponse) => VoipSettingsUpdateRequest),
  ): Promise<VoipSettingsUpdateResponse> {
    return this.queue.invoke(async () => {
      if (typeof request === 'function') await this.told;
      const info = this.info.observeVoipSettingsInfo(personId);
      const now = await answerOf(info);
      const sent = typeof request === 'function' ? request(now) : request;
      const answer = await answerOf(this.client.observeUpdate(sent));
      if (answer.success) this.told = newsSince(info, now);
      return answer;
    });
  }

  /** A refusal is a failure, too. */
  private async write(answering: Promise<VoipSettingsUpdateResponse>, shown: ShownError): Promise<void> {
    let reason: RejectionReason | undefined;
    try {
      const answer = await answering;
      if (answer.success) return;
      log.w(`Refused: ${shown.titleKey}`)();
      const [said] = errorLines(answer);
      reason = RejectionReason.from(undefined, {
        title: said?.msg,
        titleKey: said?.key,
        titleArgs: said?.args,
      });
    } catch (error) {
      log.reason(`Not answered: ${shown.titleKey}`, error)();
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

async function answerOf<T>(answers: Observable<T>): Promise<T> {
  try {
    return await firstValueFrom(answers.pipe(timeout(answerMsecs)));
  } catch (error) {
    // Whatever else fails has waited in vain.
    throw error instanceof ApiClientError ? error : new ApiClientError('Timeout');
  }
}

function cleanMessages<T extends RouteDndUpdate | RouteDeviceDndUpdate>(updates: readonly T[] = []): T[] {
  const copies = updates.map((update) => update.deepCopy() as T);
  for (const copy of copies) copy.dndUpdate = copy.dndUpdate && withCleanMessage(copy.dndUpdate);
  return copies;
}
