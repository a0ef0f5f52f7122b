import type { ChatMessageTypingIndication } from '#api/messages/chat-messages';
import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';

/** After this long without a key, somebody is no longer writing. */
const restMsecs = 10_000;

/** Tells the others whether the user is writing; each change once. */
export class TypingState {
  private reported: ChatMessageTypingIndication = 'None';
  private lastKeyAt = 0;
  private stopWaiting: Remover | undefined;

  constructor(
    private readonly clock: Clock,
    private readonly report: (state: ChatMessageTypingIndication) => void,
  ) {}

  typed(hasContent: boolean): void {
    this.lastKeyAt = this.clock.now();
    this.update(hasContent, true);
  }

  update(hasContent: boolean, focused: boolean): void {
    this.stopWaiting?.();
    const restIn = this.lastKeyAt + restMsecs - this.clock.now();
    const state = !hasContent ? 'None' : focused && restIn > 0 ? 'Active' : 'Idle';
    if (state === 'Active') this.stopWaiting = this.clock.after(restIn, () => this.update(true, true));
    if (state === this.reported) return;
    this.reported = state;
    this.report(state);
  }

  end(): void {
    this.update(false, false);
  }
}
