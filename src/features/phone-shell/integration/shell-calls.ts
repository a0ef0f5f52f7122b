import type { Call } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { CallBridge, WantedCall } from '../bridge/call-bridge';
import { shellCallId } from './call-snapshot';

export interface CallSurroundings {
  readonly bridge: CallBridge;
  readonly calls: CallControlService;
  readonly notifications: Pick<NotificationService, 'publishError'>;
  readonly awaitApiRecheck: () => Promise<void>;
}

/** A push message makes the phone ring before this page has loaded, or knows of the call. */
const patienceMsecs = 30_000;

const log = getLogger('NativeIntegrationService');

/** Does with our calls what the user does on the phone's own call screen. */
export class ShellCalls {
  /** What was pressed last for a call that this page doesn't know yet. */
  private readonly pressed = new Map<string, () => Promise<unknown>>();

  constructor(private readonly around: CallSurroundings) {}

  follow(): Remover {
    const { bridge, calls } = this.around;
    const act =
      <T extends { readonly callId: string }>(
        what: string,
        action: (call: Call, event: T) => unknown,
        inAdvance?: (event: T) => (() => Promise<unknown>) | undefined,
      ) =>
      (event: T) => {
        const call = this.find(event.callId);
        const later = call ? undefined : inAdvance?.(event);
        if (call) this.run(what, async () => action(call, event));
        else if (later) this.run(`${what} in advance`, () => this.actLater(event.callId, later));
        else log.w(`${what}: there is no call ${event.callId}`)();
      };
    const rejectLater =
      ({ callId }: { readonly callId: string }) =>
      () =>
        calls.autoRejectCallWithWebRtc(callId, 'NativeCallScreenRejected', patienceMsecs);
    const typeOf = ({ video }: { readonly video: boolean }) => (video ? 'Video' : 'Audio');
    const removers = [
      bridge.callAnswered.on(
        act(
          'answer',
          (call, event) => calls.accept(call, 'native answer', typeOf(event)),
          (event) => () => calls.autoAcceptCallWithWebRtc(event.callId, typeOf(event), patienceMsecs),
        ),
      ),
      bridge.callEnded.on(
        act(
          'end',
          (call) => this.end(call),
          // Whoever answers and hangs up before the call has come here would be connected after all.
          (event) => (this.pressed.has(event.callId) ? rejectLater(event) : undefined),
        ),
      ),
      bridge.callRejected.on(
        act('reject', (call) => calls.reject(call, 'NativeCallScreenRejected', 'native reject'), rejectLater),
      ),
      bridge.callMute.on(
        act('mute', (call, { mute }) =>
          mute
            ? calls.muteLocal(call, 'native handler mute')
            : calls.unmuteLocal(call, 'native handler unmute'),
        ),
      ),
      bridge.callHold.on(act('hold', (call, { hold }) => (hold ? calls.hold(call) : calls.unhold(call)))),
      bridge.callGrouped.on(
        act('group', (call, { otherCallId }) => {
          const other = this.find(otherCallId);
          if (!other) log.w(`group: there is no call ${otherCallId}`)();
          return other && calls.connectCalls(call, other);
        }),
      ),
      bridge.callUngrouped.on(act('ungroup', (call) => calls.removeFromConference(call, false))),
      bridge.dtmfEntered.on(act('digits', (call, { digits }) => calls.sendDtmf(call, digits))),
    ];
    return () => {
      for (const remove of removers) remove();
    };
  }

  /** The phone dials: from its list of calls, by its voice or from a contact. */
  async initiateWanted({ number, video, callScreenCallId }: WantedCall): Promise<void> {
    const { bridge, awaitApiRecheck } = this.around;
    await awaitApiRecheck();
    const placed = number?.trim()
      ? await this.initiate(number, video ? 'Video' : 'Audio', callScreenCallId)
      : false;
    if (!placed && callScreenCallId?.trim()) {
      this.run('close the call screen', () => bridge.closeCallScreenCall(callScreenCallId));
    }
  }

  async initiate(
    number: string,
    type: MediaStreamType = 'Audio',
    callScreenCallId?: string,
  ): Promise<boolean> {
    const { calls, notifications } = this.around;
    if (!(await calls.awaitWebrtcAvailable().catch(() => false))) {
      log.w('Sorry, webrtc is not available')();
      return false;
    }
    try {
      await calls.initiateCall({ number }, { type, device: 'WebRTC', callScreenCallId });
      return true;
    } catch (error) {
      log.reason('Call from the phone', error)();
      notifications.publishError(error, { key: 'app.dialout.callFailedTo', args: number });
      return false;
    }
  }

  /** Only what is heard or called on this phone; what rings here is declined instead. */
  async hangup(callId: string, reason: string): Promise<boolean> {
    if (!callId) return false;
    const found = this.all().filter((call) => callId === call.callId || callId === shellCallId(call));
    const call = found.find(
      ({ isActiveWebRtcCall, status, personalCallDirection: direction }) =>
        isActiveWebRtcCall && (status === 'Open' || (status === 'Connecting' && direction === 'Source')),
    );
    if (call) return this.around.calls.hangup(call, reason);
    log.w(
      'No call to hang up',
      found.map((other) => [other.callId, other.isWebRtcCall, other.status, other.personalCallDirection]),
    )();
    return false;
  }

  private async actLater(callId: string, action: () => Promise<unknown>): Promise<void> {
    this.pressed.set(callId, action);
    const isLast = () => this.pressed.get(callId) === action;
    // The page may just have been loaded for this call, and not know yet that it phones.
    await this.around.calls.awaitWebrtcAvailable().catch(() => false);
    try {
      if (isLast()) await action();
    } finally {
      if (isLast()) this.pressed.delete(callId);
    }
  }

  private end(call: Call): Promise<boolean> {
    const rings = call.status === 'Connecting' && call.personalCallDirection === 'Target';
    const { calls } = this.around;
    return rings
      ? calls.reject(call, 'NativeCallScreenRejected', 'native end')
      : calls.hangup(call, 'native end');
  }

  private all(): readonly Call[] {
    return this.around.calls.ownActiveCalls.value?.calls ?? [];
  }

  private find(callId: string): Call | undefined {
    return this.all().find((call) => callId === shellCallId(call) || callId === call.callId);
  }

  private run(what: string, action: () => Promise<unknown>): void {
    action().catch((error) => log.reason(`On the phone's call screen: ${what}`, error)());
  }
}
