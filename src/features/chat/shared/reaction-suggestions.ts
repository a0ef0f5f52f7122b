import type { Data } from '#api/contract/messages';
import type { ChatMessageReaction } from '#api/messages/chat-messages';
import { JidHelper } from '#foundation/contract/jids';
import { claimReaction, doneReaction } from '../contract/chat-message';

/** For whoever has not reacted often enough to have favourites. */
const usual = ['👍', '❤️', '😄', '🎉', '👎', '😂'];

interface Reactions {
  readonly given?: readonly Data<ChatMessageReaction>[];
  /** Those that the user likes best come first. */
  readonly favourites?: readonly string[];
  /** Whoever takes care of a task raises a hand. */
  readonly isTask?: boolean;
  readonly ownJid?: string | undefined;
}

/** The reactions that are one touch away; none that the user has given already. */
export function getReactionsForMessage(
  maxCount: number,
  { given = [], favourites = [], isTask, ownJid }: Reactions,
): readonly string[] {
  const isOwn = ({ senders }: Data<ChatMessageReaction>) =>
    !senders || senders.some((jid) => JidHelper.bareJidEquals(jid, ownJid));
  const taken = new Set(given.filter(isOwn).map(({ reaction }) => reaction));
  // Claiming or doing a task is more than a reaction.
  const liked = favourites.filter((emoji) => emoji !== doneReaction && emoji !== claimReaction);
  const candidates = new Set([...(isTask ? [claimReaction] : []), ...liked, ...usual]);
  return [...candidates].filter((emoji) => !taken.has(emoji)).slice(0, maxCount);
}
