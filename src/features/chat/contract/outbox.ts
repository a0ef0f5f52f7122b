import { ChatMessage, ChatMessageEmbed } from '#api/messages/chat-messages';
import type { IDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService } from '#foundation/contract/messaging';
import type { OutgoingMessage } from './chat';
import { type ChatMessageData, getTimelineJid } from './chat-message';

/** A message, an edit or a reaction on its way; it is kept until the server has it or the user throws it away. */
export interface WaitingMessage {
  readonly id: string;
  readonly createdAt: number;
  readonly message: OutgoingMessage;
  /** It has left this window or another one before, which may have ended without an answer. */
  readonly triedSince?: number;
  /** A failed message waits for the user. */
  readonly state: 'Waiting' | 'Failed';
}

/** Whether nothing is left of the message that it changes. */
export const deletes = ({ updateFor, text }: OutgoingMessage): boolean => !!updateFor && !text.trim();

/** Goes where an earlier message is, such as a change or the deletion of that one. */
export function besideMessage(
  message: ChatMessageData,
  ownJid: string | undefined,
  outgoing: Omit<OutgoingMessage, 'receiverUri' | 'groupChat'>,
): OutgoingMessage | undefined {
  const { jid: receiverUri } = getTimelineJid(message, ownJid);
  return receiverUri ? { receiverUri, groupChat: message.groupChat, ...outgoing } : undefined;
}

/** What the user has written, until it has arrived: through lost connections and restarts. */
export abstract class ChatOutbox {
  /** In the order in which they were written. */
  abstract readonly waiting: IDataEvent<readonly WaitingMessage[]>;
  /** Resolves when the message is safely kept, which does not wait for the server. */
  abstract add(message: OutgoingMessage): Promise<void>;
  abstract sendAgain(id: string): Promise<void>;
  abstract discard(id: string): Promise<void>;
}

/** How it is shown until the server has it; its id takes the place of the stable one. */
export const waitingToMessage = ({ id, createdAt, message }: WaitingMessage, ownJid: string): ChatMessage =>
  ChatMessage.of({
    stableId: id,
    senderId: id,
    date: createdAt,
    groupChat: message.groupChat,
    sourceJid: message.groupChat ? `${message.receiverUri}/` : ownJid,
    originalSourceJid: ownJid,
    targetJid: message.receiverUri,
    text: message.text,
    chatMessageEmbeds: message.mentions?.map((mention) =>
      ChatMessageEmbed.of({ chatMessageEmbedType: 'UserMention', ...mention }),
    ),
    replyToStableId: message.replyTo?.stableId,
    replyToJid: message.replyTo?.originalSourceJid || message.replyTo?.sourceJid,
    replyToText: message.replyText || message.replyTo?.text,
  });

export const chatOutboxDescription = describeService(ChatOutbox, 'chatOutbox', {
  waiting: dataEvent(),
  add: call(),
  sendAgain: call(),
  discard: call(),
});
