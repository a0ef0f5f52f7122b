import type { Data } from '#api/contract/messages';
import { CarbonCopyChatMessage, ChatMessage, type ChatMessageUpdate } from '#api/messages/chat-messages';
import { JidHelper } from '#foundation/contract/jids';

/** A message or its plain data, such as a draft keeps it. */
export type ChatMessageData = Data<ChatMessage>;

/** Giving or taking back this reaction is what does a task, or opens it again. */
export const doneReaction = '☑️';
/** Whoever gives it takes care of the task. */
export const claimReaction = '✋';

type Ids = Pick<ChatMessageData, 'databaseId' | 'stableId'>;

/** Ends the room's subject; whoever only types sends nothing that is kept. */
export const removesSubject = ({ groupChat, stableId, subject, text, html }: ChatMessageData): boolean =>
  groupChat && !!stableId && subject === '' && !text && !html;

export const hasContent = (message?: ChatMessageData): boolean =>
  !!message &&
  (!!(message.text || message.html || message.chatRoomInvite || message.subject) || removesSubject(message));

/** Of the room itself rather than of a member. */
export const isRoomMessage = ({ groupChat, sourceJid }: ChatMessageData): boolean =>
  groupChat && !JidHelper.getRessource(sourceJid);

export const isIdMatch = (message: Ids, { databaseId, stableId }: Ids): boolean =>
  (!!message.databaseId && message.databaseId === databaseId) ||
  (!!message.stableId && message.stableId === stableId);

export const equalsById = (a?: Ids, b?: Ids): boolean => !!a && !!b && isIdMatch(a, b);

export const hasBeenRead = ({ messageMarkers = [] }: ChatMessageData): boolean =>
  messageMarkers.some(({ type }) => type === 'Displayed' || type === 'Acknowledged');

/** Tells of somebody's reaction to a message; it has no place of its own in the conversation. */
export const isReactionNotice = ({ messageType }: ChatMessageData): boolean =>
  messageType === 'ReactionsAdded' || messageType === 'ReactionsRemoved';

/** Somebody has reacted to what the user wrote; some servers don't say whose message it is. */
export const isForOwnMessage = ({ replyToJid }: ChatMessageData, ownJid: string | undefined): boolean =>
  !replyToJid || JidHelper.bareJidEquals(replyToJid, ownJid);

/** Whether a message belongs to a conversation, from a date on if there is one. */
export const belongsTo =
  (groupChat: boolean, jid: string, since = 0) =>
  (message: ChatMessageData): boolean =>
    message.groupChat === groupChat &&
    (JidHelper.bareJidEquals(jid, message.targetJid) || JidHelper.bareJidEquals(jid, message.sourceJid)) &&
    (since <= 0 || message.date >= since);

/** Who wrote it, with their own address wherever a room shows it. */
export const senderJid = ({ originalSourceJid, sourceJid }: ChatMessageData): string =>
  JidHelper.getBareJid(originalSourceJid || sourceJid);

export interface ConversationOfMessage {
  /** Lower-case address of the room or of the other person; absent for what belongs nowhere. */
  readonly jid?: string;
  readonly own: boolean;
}

/** The conversation in which a message stands. */
export function getTimelineJid(message: ChatMessageData, ownJid?: string): ConversationOfMessage {
  const { sourceJid, targetJid } = message;
  const other = JidHelper.bareJidEquals(ownJid, sourceJid) ? targetJid : sourceJid;
  return {
    jid: JidHelper.getBareJidLowerCase(other) || undefined,
    own: JidHelper.bareJidEquals(ownJid, senderJid(message)),
  };
}

/** Also rebuilds messages that a port or a cache delivers as plain data. */
export const copyChatMessage = (message: ChatMessageData): ChatMessage =>
  ('sent' in message ? CarbonCopyChatMessage : ChatMessage).deepCopy(message as ChatMessage)!;

/** The message as it is after the change; the same object when the change concerns another one. */
export function applyChatMessageUpdate(message: ChatMessage, update: Data<ChatMessageUpdate>): ChatMessage {
  if (!message.stableId || message.stableId !== update.stableId) return message;
  const { plainText, lastEdit, databaseId } = update;
  const { chatMessageEmbeds, chatMessageReactions, messageMarkers, todo, vote } = update;
  const parts = { chatMessageEmbeds, chatMessageReactions, messageMarkers, todo, vote };
  const carried = Object.fromEntries(Object.entries(parts).filter(([, part]) => part !== undefined));
  const edit = plainText ? { text: plainText, lastEdit } : {};
  return Object.assign(message.deepCopy(), carried, edit, { databaseId });
}
