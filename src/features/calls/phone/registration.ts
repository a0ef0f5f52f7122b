import type { UserMediaService } from '#features/webrtc/contract/media';
import type { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { RejectionReason } from '#foundation/contract/errors';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { CallControlSettingsService } from '../contract/call-control-settings';
import { type AutoAnswer, isAutoAnswerAllowed } from '../rules/own-device';
import { getWebRtcSipPhones } from '../shared/own-phones';

export interface RegistrationSurroundings {
  readonly controller: WebRtcCallControllerService;
  readonly settings: CallControlSettingsService;
  readonly userMedia: Pick<UserMediaService, 'ensureMediaAccess'>;
  readonly notifications: Pick<NotificationService, 'publishError' | 'publishWarn' | 'remove'>;
  readonly autoAnswer: () => AutoAnswer;
}

const log = getLogger('CallControlService');

/** Lets this client ring for as long as the user wants to phone with it. */
export class Registration {
  private readonly removers: Remover[];
  private microphoneProblem?: unknown;
  private silenceId?: string;

  constructor(private readonly around: RegistrationSurroundings) {
    const { settings, controller } = around;
    const update = () => this.checkWebRtcReregister();
    this.removers = [
      settings.callDeviceSettings.on(update),
      settings.availableCallDeviceSettings.on(update),
      settings.webRtcInputDevicesEnumerated.on(update),
      settings.webRtcInputDevicesUpdated.on(() => this.checkMicrophone()),
      // The last call may have ended for which this client had to stay a phone.
      controller.calls.on(update),
      controller.serverStatus.on((status) => this.tellOfSilence(status === 'Error')),
    ];
  }

  /** False when the user phones with something else; fails when the server does not take this phone. */
  async awaitAvailable(): Promise<boolean> {
    const { settings, controller } = this.around;
    await settings.availableCallDeviceSettings.awaitDefined();
    const { type } = await settings.callDeviceSettings.awaitDefined();
    if (type !== 'WebRTC') {
      log.i(`Webrtc expected, but it was ${type}`)();
      return false;
    }
    await PromiseHelper.cyclicBoolCheck(() => !!controller.registeredDeviceIds.value?.length, 20, 250);
    return true;
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private checkWebRtcReregister(): void {
    const { settings, controller, autoAnswer } = this.around;
    const { value: own } = settings.callDeviceSettings;
    const { value: available } = settings.availableCallDeviceSettings;
    if (!own || !available || !settings.webRtcInputDevicesEnumerated.value) return;
    if (own.type !== 'WebRTC') {
      const inCall = controller.calls.value?.some(({ terminated }) => !terminated);
      if (!inCall) controller.unregisterIncomingCalls().catch((error) => log.reason('unregister', error)());
      return;
    }
    const { phoneShell } = autoAnswer();
    const phones = getWebRtcSipPhones(own, available, { phoneShell, onlyAppDevices: true });
    const registration = {
      deviceIds: phones.map(({ id }) => id),
      autoAnswerAllowed: isAutoAnswerAllowed(own, autoAnswer()),
    };
    controller
      .registerIncomingCalls(registration)
      .then((changed) => (changed ? this.checkMicrophone() : undefined))
      .catch((error) => this.fail(error));
  }

  /** Everything else may work, so nobody would notice that no call comes. */
  private tellOfSilence(isRefused: boolean): void {
    const { notifications, settings } = this.around;
    const { type = 'WebRTC' } = settings.callDeviceSettings.value ?? {};
    if (isRefused && type === 'WebRTC') {
      this.silenceId ??= notifications.publishWarn([{ key: 'callControlService.silent' }]);
    } else if (this.silenceId) {
      notifications.remove(this.silenceId);
      this.silenceId = undefined;
    }
  }

  /** Better now than when it rings. */
  private async checkMicrophone(): Promise<void> {
    const { settings, userMedia } = this.around;
    const { audioInputs = [] } = settings.availableAudioDevices.value ?? {};
    if (settings.callDeviceSettings.value?.type !== 'WebRTC' || !audioInputs.length) return;
    const problem = await userMedia.ensureMediaAccess();
    const known = problem === this.microphoneProblem;
    this.microphoneProblem = problem;
    if (!problem || known) return;
    const { audioInputDevice: chosen } = settings.callDeviceSettings.value ?? {};
    const standard = audioInputs.find(({ defaultDevice }) => defaultDevice);
    if (isOfOneDevice(problem) && standard && chosen && !chosen.defaultDevice) {
      await settings.updateSettings({ audioInputDeviceId: standard.deviceId });
    } else this.fail(problem);
  }

  private fail(error: unknown): void {
    log.reason('This client cannot be a phone', error)();
    const { audioInputDevice } = this.around.settings.callDeviceSettings.value ?? {};
    const title = { key: 'callControlService.webrtcEnableFailed', args: audioInputDevice?.label ?? '' };
    // A call that lacks the microphone says the same.
    const id = RejectionReason.isRejectionReason(error) ? error.titleKey : undefined;
    this.around.notifications.publishError(error, title, undefined, id);
  }
}

/** Whoever has blocked all microphones can go on with none. */
const isOfOneDevice = (problem: unknown) =>
  RejectionReason.isRejectionReason(problem) &&
  ['error.media.accessMic', 'error.media.accessMic.notFound'].includes(problem.titleKey ?? '');
