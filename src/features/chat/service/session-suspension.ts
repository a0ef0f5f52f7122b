import type { ChatSessionSuspensionStatus } from '#api/messages/chat-rooms';
import { ChatSendSessionStatus } from '#api/messages/chat-sending';
import { getLogger } from '#foundation/contract/logging';
import type { ChatSendQueue } from './send-queue';

const log = getLogger('ChatService');

/** Tells the server whether the application sleeps, so that it notifies the user in another way. */
export class SessionSuspension {
  private wanted: ChatSessionSuspensionStatus | undefined;
  private sent: ChatSessionSuspensionStatus | undefined;

  constructor(
    private readonly queue: ChatSendQueue,
    private readonly isSubscribed: () => boolean,
  ) {}

  set(status: ChatSessionSuspensionStatus): void {
    this.wanted = status;
    void this.send();
  }

  /** A new session knows nothing of it. */
  startSession(): void {
    this.sent = undefined;
    void this.send();
  }

  /** Of several changes that wait for the line, only the last one goes out. */
  private async send(): Promise<void> {
    if (!this.isSubscribed()) return;
    let suspensionStatus: ChatSessionSuspensionStatus | undefined;
    try {
      await this.queue.performQuery(() => {
        suspensionStatus = this.wanted;
        if (!suspensionStatus || suspensionStatus === this.sent) return undefined;
        return ChatSendSessionStatus.of({ suspensionStatus });
      });
      this.sent = suspensionStatus;
    } catch (error) {
      log.w(`error sending suspension status ${suspensionStatus}`, error)();
    }
  }
}
