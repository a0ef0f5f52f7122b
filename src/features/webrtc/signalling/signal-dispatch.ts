import type { CallSignal, SignalType } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { Calls } from './calls';
import { closeReasonOf } from './close-reasons';
import type { ServerLine } from './server-line';
import { SignalInbox } from './signal-inbox';
import type { WebRtcCallRecord } from './web-rtc-call-record';

interface SignalOptions {
  readonly clock: Clock;
  readonly calls: Calls;
  readonly line: ServerLine;
  /** A call has begun to ring here. */
  onRinging(call: WebRtcCallRecord): void;
}

/** The server ends a call that nobody answers; this is for one that it has forgotten. */
const longestRinging = 90_000;

/** What only whoever calls is told. */
const toCallers: ReadonlySet<SignalType | undefined> = new Set<SignalType>(['Trying', 'Ringing', 'Ok']);

const log = getLogger('CallSignals');

/** Does what the server says about the calls. */
export class SignalDispatch {
  private readonly inbox = new SignalInbox();

  constructor(private readonly options: SignalOptions) {}

  readonly take = (signal: CallSignal): void => {
    const { calls, clock } = this.options;
    const call = calls.ofDialog(signal.dialogId ?? '');
    if (call) {
      this.process(call, signal).catch((error) => log.reason(`${call.debugInfo} signal`, error)());
      calls.publish();
    } else if (this.awaitsDialog) this.inbox.keep(signal, clock.now());
    else if (signal.signalType === 'Invite') this.ring(signal);
    else if (!this.takeBack(signal)) this.inbox.keep(signal, clock.now());
  };

  /** The server has begun a call that was over here before it could say so, as when the line was silent for long. */
  private takeBack({ signalType, dialogId = '' }: CallSignal): boolean {
    const { calls, line } = this.options;
    const call = calls.all().find((one) => one.outbound && one.terminated && !one.dialogId);
    if (!call || !toCallers.has(signalType)) return false;
    call.dialogId = dialogId;
    line.sendSignal(call, 'Bye').catch((error) => log.d('The server had ended the call', error)());
    return true;
  }

  /** No own call waits for its dialog any more, or not this one: what came meanwhile can ring, or is taken back. */
  release(): void {
    this.inbox.takeAll().forEach(this.take);
  }

  /** The call has its dialog now, about which something may have been said before. */
  begin(call: WebRtcCallRecord, signal: CallSignal): void {
    this.options.calls.setDialog(call, signal);
    for (const next of [signal, ...this.inbox.take(call.dialogId)]) this.take(next);
  }

  /** Until the server has named it, an invitation may belong to a call that the user is picking up. */
  private get awaitsDialog(): boolean {
    return this.options.calls.all().some(({ inviting }) => inviting);
  }

  private ring(invitation: CallSignal): void {
    const { calls, clock, line, onRinging } = this.options;
    const call = calls.create(false);
    call.invitation = invitation;
    noteParties(call, invitation);
    calls.setDialog(call, invitation);
    const stop = clock.after(longestRinging, () => {
      if (!call.rings) return;
      calls.removeCall(call, 'RemoteHangup');
      line.sendSignal(call, 'Bye').catch((error) => log.d('The server had forgotten a call', error)());
    });
    call.cleanUps.push(stop);
    for (const signal of this.inbox.take(call.dialogId)) this.take(signal);
    calls.publish();
    if (call.rings) onRinging(call);
  }

  private async process(call: WebRtcCallRecord, signal: CallSignal): Promise<void> {
    call.endedThere ||= signal.signalType === 'Bye';
    if (call.terminated) return;
    const { calls, clock } = this.options;
    noteParties(call, signal);
    switch (signal.signalType) {
      case 'Invite':
        await call.negotiation.takeOffer(signal);
        break;
      case 'Ringing':
        call.ringsThere = true;
        calls.showMedia(call);
        break;
      case 'Ok':
        call.remoteOpen ??= clock.now();
        if (!(await call.negotiation.takeAnswer(signal))) await this.drop(call);
        break;
      case 'Ack':
        call.remoteOpen ??= clock.now();
        break;
      case 'UpdateStreamDescriptors':
        await call.negotiation.takeStreams(signal);
        break;
      case 'ChangeEndPoint':
        await call.negotiation.takeNewFarEnd();
        break;
      case 'Decline':
        if (call.open) await call.negotiation.takeRefusal();
        else calls.removeCall(call, 'Declined');
        break;
      case 'Bye':
        calls.removeCall(call, closeReasonOf(signal.closedReason));
        break;
      case 'LogError':
        log.w(`${call.debugInfo} the server reports: ${signal.closedReasonMessage}`)();
        break;
    }
    calls.publish();
  }

  /** The far end has answered with something that can't be understood here. */
  private async drop(call: WebRtcCallRecord): Promise<void> {
    this.options.calls.removeCall(call, 'RenegotiateFailed');
    await this.options.line.sendSignal(call, 'Bye', { closedReason: 'Failed' });
  }
}

function noteParties(call: WebRtcCallRecord, { callId, endPointId, local, remote }: CallSignal): void {
  if (callId) call.callId = callId;
  if (endPointId) call.endPointId = endPointId;
  if (local) call.local = local;
  if (remote) call.remote = remote;
}
