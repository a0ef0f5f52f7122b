import type { Data } from '#api/contract/messages';
import {
  ChatMessageEmbedReaction,
  type ChatMessageReaction,
  type ChatMessageUpdate,
} from '#api/messages/chat-messages';
import { JidHelper } from '#foundation/contract/jids';
import type { ReactionChange } from '../contract/chat';

interface Sent {
  readonly reactions: readonly ChatMessageEmbedReaction[];
  readonly underWay: number;
}

/**
 * What the user has reacted with. The server always gets all reactions to a message, so each change starts from the one
 * before, which the screen may not show yet.
 */
export class OwnReactions {
  private readonly sent = new Map<string, Sent>();

  constructor(private readonly ownJid: () => string | undefined) {}

  async change(
    { message, reaction, embedIndex, given }: ReactionChange,
    send: (reactions: readonly ChatMessageEmbedReaction[]) => Promise<unknown>,
  ): Promise<void> {
    const id = message.stableId || message.senderId || '';
    const { reactions: before, underWay } = this.sent.get(id) ?? {
      reactions: this.ownOf(message.chatMessageReactions),
      underWay: 0,
    };
    const others = before.filter((one) => one.reaction !== reaction || one.embedIndex !== embedIndex);
    const reactions = given ? [...others, ChatMessageEmbedReaction.of({ reaction, embedIndex })] : others;
    this.sent.set(id, { reactions, underWay: underWay + 1 });
    try {
      await send(reactions);
      this.ended(id);
    } catch (error) {
      if (!this.ended(id)) this.sent.delete(id);
      throw error;
    }
  }

  /** Answers how many changes are still under way. */
  private ended(id: string): number {
    const { reactions, underWay } = this.sent.get(id)!;
    this.sent.set(id, { reactions, underWay: underWay - 1 });
    return underWay - 1;
  }

  /** Other devices change them, too. */
  updated({ stableId = '', chatMessageReactions }: ChatMessageUpdate): void {
    if (chatMessageReactions && this.sent.get(stableId)?.underWay === 0)
      this.sent.set(stableId, { reactions: this.ownOf(chatMessageReactions), underWay: 0 });
  }

  /** Updates may have been missed. */
  startSession(): void {
    for (const [id, { underWay }] of this.sent) if (!underWay) this.sent.delete(id);
  }

  private ownOf(reactions: readonly Data<ChatMessageReaction>[] = []): readonly ChatMessageEmbedReaction[] {
    return reactions
      .filter(({ senders }) => senders?.some((jid) => JidHelper.bareJidEquals(jid, this.ownJid())))
      .map(({ reaction, embedIndex }) => ChatMessageEmbedReaction.of({ reaction, embedIndex }));
  }
}
