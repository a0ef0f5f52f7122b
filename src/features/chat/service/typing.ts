import type { ChatMessageTypingIndication } from '#api/messages/chat-messages';
import type { Clock } from '#foundation/clock';
import { EventDispatcher, type Remover } from '#foundation/contract/events';
import type { TypingIndication } from '../contract/chat';

/** Whoever closes the window while typing never says that they have stopped. */
const expiryMsecs = 120_000;

/** Who is writing at the moment. */
export class TypingStates {
  readonly onTypingIndication = new EventDispatcher<TypingIndication>();
  private readonly expiries = new Map<string, Remover>();

  constructor(private readonly clock: Clock) {}

  updateTypingIndication(jid: string | undefined, typing: ChatMessageTypingIndication | undefined): void {
    if (!jid || !typing) return;
    this.expiries.get(jid)?.();
    this.expiries.delete(jid);
    if (typing === 'Active' || typing === 'Idle') {
      this.expiries.set(
        jid,
        this.clock.after(expiryMsecs, () => this.updateTypingIndication(jid, 'None')),
      );
    }
    this.onTypingIndication.trigger({ jid, typing });
  }

  clear(): void {
    for (const jid of [...this.expiries.keys()]) this.updateTypingIndication(jid, 'None');
  }
}
