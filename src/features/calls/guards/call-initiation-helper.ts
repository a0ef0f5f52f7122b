import { ApiClientError } from '#api/contract/api-client-error';
import type { ForwardAction } from '#api/contract/messages';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import { getLogger } from '#foundation/contract/logging';
import type { ActiveButton, NotificationService } from '#ui/frame/contract/notifications';
import type { CallControlService } from '../contract/calls';
import { TimedFlag } from './timed-flag';

/** What the caller learns of its attempt. */
export interface CallAttempt {
  readonly type?: MediaStreamType;
  readonly justification?: string;
  /** The call has been asked for. */
  readonly started?: () => void;
  readonly success?: () => void;
  readonly refusal?: () => void;
}

export interface InitiationSurroundings {
  readonly calls: Pick<CallControlService, 'initiateCall'>;
  readonly notifications: Pick<NotificationService, 'publishError' | 'publishWarn' | 'remove'>;
  readonly clock: Clock;
  isEmergency(number: string): boolean;
  /** Where the user can allow the microphone. */
  readonly showPermissions?: () => void;
}

/** By then, the server has lost the question. */
const longestWait = 30_000;

const log = getLogger('CallInitiationHelper');

/** The way in which screens place calls: it keeps them from calling twice, and again what has just failed. */
export class CallInitiationHelper {
  /** An attempt of this window has neither succeeded nor failed yet. */
  readonly waiting: TimedFlag<string>;
  /** With what a call has failed a moment ago. */
  readonly failure: TimedFlag<MediaStreamType>;
  /** What the next calls do when the other side is busy. */
  selectedForwardAction: ForwardAction = 'Continue';

  /** The server has just taken a call to this number, and the second click of a double click would call again. */
  private readonly taken: TimedFlag<string>;
  private dialled?: string;
  /** The numbers for which the server has not answered yet: whoever presses again would call them twice. */
  private readonly underWay = new Set<string>();
  private refusalId?: string;

  constructor(private readonly around: InitiationSurroundings) {
    const { clock } = around;
    const warn = (reason: string) =>
      log.w(`Resetting wait flag after 2000ms, because ${reason} call did neither resolve nor reject.`)();
    this.waiting = new TimedFlag(2000, clock, warn);
    this.failure = new TimedFlag(10_000, clock);
    this.taken = new TimedFlag(1000, clock);
  }

  call(number: string | undefined, attempt: CallAttempt = {}): void {
    const { type = 'Audio' } = attempt;
    const obstacle = this.obstacle(number, type);
    if (obstacle) {
      log.w(obstacle)();
      run(attempt.refusal);
    } else void this.initiate(number!, type, attempt);
  }

  /** Nobody waits for help because another call has failed. */
  isEmergency(number: string | undefined): boolean {
    return !!number && this.around.isEmergency(number);
  }

  private obstacle(number: string | undefined, type: MediaStreamType): string | undefined {
    if (!number?.trim()) return "Can't initiate call without phone number";
    const urgent = this.isEmergency(number);
    if (this.waiting.value && !(urgent && number !== this.dialled)) {
      return 'Call not executed. Still waiting for previous call.';
    }
    if (this.underWay.has(number) && !urgent) {
      this.tellToWait('app.dialout.underWay');
      return 'Call not executed. This number is being called.';
    }
    if (this.taken.value === number) return 'Call not executed. The same number has just been called.';
    if (this.failure.value !== type || urgent) return undefined;
    this.tellToWait('app.dialout.failedJustNow');
    return 'Call not executed. Still in failure state.';
  }

  /** In place of what was said before, so that each press is seen. */
  private tellToWait(key: string): void {
    const { notifications } = this.around;
    if (this.refusalId) notifications.remove(this.refusalId);
    this.refusalId = notifications.publishWarn([{ key }]);
  }

  private async initiate(number: string, type: MediaStreamType, attempt: CallAttempt): Promise<void> {
    log.i(`Call triggered with stream type ${type}`)();
    const release = this.waiting.start('initiate');
    this.dialled = number;
    this.underWay.add(number);
    const forget = this.around.clock.after(longestWait, () => this.underWay.delete(number));
    const { justification } = attempt;
    const request = this.around.calls.initiateCall(
      { number },
      { type, justification, onBusy: this.selectedForwardAction },
    );
    run(attempt.started);
    try {
      await request;
      this.taken.start(number);
      run(attempt.success);
    } catch (error) {
      log.reason('Call', error)();
      const title = { key: 'app.dialout.callFailedTo', args: number };
      // What was said of the microphone alone is part of this.
      if (RejectionReason.isRejectionReason(error) && error.titleKey) {
        this.around.notifications.remove(error.titleKey);
      }
      this.around.notifications.publishError(error, title, ...this.remedies(error));
      // Once the line is back, nothing speaks against another attempt.
      if (!isOffline(error)) this.failure.start(type);
      run(attempt.refusal);
    } finally {
      release();
      forget();
      this.underWay.delete(number);
    }
  }

  private remedies(error: unknown): [buttons?: readonly ActiveButton[]] {
    const { showPermissions: run } = this.around;
    if (!run || !isForbidden(error)) return [];
    return [[{ messageKey: 'settings.section.androidPermissionOptions', run }]];
  }
}

const isOffline = (error: unknown) => error instanceof ApiClientError && error.isConnectionFailure;

const isForbidden = (error: unknown) =>
  RejectionReason.isRejectionReason(error) && !!error.titleKey?.endsWith('.notAllowed');

/** What a screen does with the news is its own affair. */
function run(callback: (() => void) | undefined): void {
  try {
    callback?.();
  } catch (error) {
    log.reason('Failed to execute callback', error)();
  }
}
