import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { WebRtcCallRecord } from './web-rtc-call-record';

type Action = (webrtcCallId: number) => Promise<boolean>;

/** A call that was promised and does not come must not be answered on another day. */
const patience = 30_000;

const log = getLogger('AutomaticCalls');

/** Calls that are answered or rejected without anybody touching this client. */
export class AutomaticCalls {
  private readonly expected = new Map<string, Action>();

  constructor(
    private readonly clock: Clock,
    private readonly answer: Action,
    private readonly answerAllowed: () => boolean,
  ) {}

  /** Acts at once on a call that rings already. */
  expect(callId: string, calls: readonly WebRtcCallRecord[], action: Action): void {
    const ringing = calls.find((call) => call.rings && call.callId === callId);
    if (ringing) {
      this.run(action, ringing);
      return;
    }
    this.expected.set(callId, action);
    this.clock.after(patience, () => {
      if (this.expected.get(callId) === action) this.expected.delete(callId);
    });
  }

  forget(callId: string): void {
    this.expected.delete(callId);
  }

  /** A call has begun to ring. */
  take(call: WebRtcCallRecord): void {
    const action = this.expected.get(call.callId);
    this.expected.delete(call.callId);
    if (action) {
      this.run(action, call);
      return;
    }
    const seconds = call.invitation?.autoAnswerSeconds ?? -1;
    if (seconds < 0 || !this.answerAllowed()) return;
    call.immediateAutoAnswer = seconds === 0;
    call.cleanUps.push(this.clock.after(seconds * 1000, () => this.run(this.answer, call)));
  }

  private run(action: Action, call: WebRtcCallRecord): void {
    action(call.webrtcCallId).catch((error) => log.reason(`${call.debugInfo} by itself`, error)());
  }
}
