import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageEmbed } from '#api/messages/chat-messages';
import { type ChatMessageData, claimReaction, senderJid } from '#features/chat/contract/chat-message';
import type { PreviewImage } from '#features/chat/contract/media-preview';
import { beginningOf, safeUrl, thumbnailOf, wordsOf } from '#features/chat/shared/message-parts';
import { JidHelper } from '#foundation/contract/jids';
import type { TimelineContainer } from '../contract/timeline';
import { ChatTimelineEntry } from '../entries/chat-entries';
import { entriesOf } from '../service/containers';

/** The message tells the rest. */
const maxLength = 300;

export interface TaskPicture extends PreviewImage {
  /** What the list shows, as nobody has asked for the picture itself. */
  readonly thumbnail: string;
}

export interface Task {
  readonly referenceId: string;
  readonly message: ChatMessage | ChatMessageData;
  readonly text: string;
  readonly pictures: readonly TaskPicture[];
  readonly createdByJid: string;
  readonly createdAtTime: number;
  readonly done: boolean;
  readonly doneByJid?: string;
  readonly doneAtTime?: number;
  /** Those who want to take care of it. */
  readonly handsRaisedJid: readonly string[];
}

function toPicture(embed: Data<ChatMessageEmbed>): TaskPicture | [] {
  const [url, thumbnail] = [safeUrl(embed.url), thumbnailOf(embed)];
  return url && thumbnail ? { name: embed.fileName || embed.title || url, url, thumbnail } : [];
}

function toTask({ referenceId, content }: ChatTimelineEntry): Task | undefined {
  const { todo, date, chatMessageReactions = [], chatMessageEmbeds = [] } = content;
  if (!todo) return undefined;
  const claim = chatMessageReactions.find(({ reaction }) => reaction === claimReaction);
  return {
    referenceId,
    message: content,
    text: beginningOf(wordsOf(content).trim(), maxLength),
    pictures: chatMessageEmbeds.flatMap(toPicture),
    createdByJid: senderJid(content),
    createdAtTime: date,
    done: !!todo.resolvedAtTimestamp,
    doneByJid: todo.resolvedByJid,
    doneAtTime: todo.resolvedAtTimestamp,
    handsRaisedJid: claim?.senders?.map((jid) => JidHelper.getBareJid(jid)) ?? [],
  };
}

/** What is open comes first, and of that the newest. */
export function tasksOf(days: readonly TimelineContainer[]): readonly Task[] {
  return entriesOf(days)
    .flatMap((entry) => (entry instanceof ChatTimelineEntry && toTask(entry)) || [])
    .sort((a, b) => Number(a.done) - Number(b.done) || b.createdAtTime - a.createdAtTime);
}
