import type { Data } from '#api/contract/messages';
import type { ChatMessageEmbed } from '#api/messages/chat-messages';
import {
  ChatLinkGroupTimelineEntry,
  ChatLinkTimelineEntry,
  ChatRoomInviteTimelineEntry,
  ChatRoomMessageTimelineEntry,
  ChatTimelineEntry,
  DocumentTimelineEntry,
  type LinkSource,
  type TimelineEntry,
} from '#features/timeline/contract/entries';
import type { EntryBundle } from '#features/timeline/contract/sources';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { type ChatMessageData, removesSubject } from '../contract/chat-message';
import { hasPreview } from '../shared/message-parts';
import { linkPreviewOf, type Reader } from './link-previews';

const log = getLogger('ChatTimelineEntries');

/** A message with its files and links; `compact` puts several pictures into one entry. */
export function chatMessageToTimelineEntries(
  reader: Reader,
  message: ChatMessageData,
  compact: boolean,
  declined = false,
): EntryBundle {
  const main = mainEntry(message, declined);
  if (!main) return [];
  const links = (message.chatMessageEmbeds ?? []).flatMap((embed, index) => {
    const link = embed && !embed.html ? linkEntry(reader, embed, index, message, main) : undefined;
    return link ?? [];
  });
  if (!compact) return [main, ...links];
  const pictures = links.filter(
    (link) => link instanceof ChatLinkTimelineEntry && !!link.content.trustedThumbnailUrl,
  ) as ChatLinkTimelineEntry[];
  if (pictures.length < 2) return [main, ...links];
  const previews = pictures.map(({ content }) => content);
  const source = linkSource(message, main);
  const group = new ChatLinkGroupTimelineEntry(`#dg${message.stableId}`, main.date, previews, source);
  return [main, ...links.filter((link) => !pictures.includes(link as ChatLinkTimelineEntry)), group];
}

function mainEntry(message: ChatMessageData, declined: boolean): TimelineEntry | undefined {
  const { stableId = '', chatRoomInvite, text, subject, sourceJid, originalSourceJid } = message;
  const referenceId = ChatTimelineEntry.referenceIdFromStableId(stableId);
  const date = new Date(message.date);
  if (chatRoomInvite)
    return new ChatRoomInviteTimelineEntry(referenceId, date, chatRoomInvite, message, declined);
  if (text) return new ChatTimelineEntry(referenceId, date, message);
  if (subject || removesSubject(message)) {
    return new ChatRoomMessageTimelineEntry(referenceId, date, {
      msg: message,
      roomJid: JidHelper.getBareJid(sourceJid),
      subject: shownName(subject),
      chatRoomMessageType: 'SubjectChange',
      jid: originalSourceJid || sourceJid,
      displayName: shownName(JidHelper.getRessource(sourceJid)),
    });
  }
  log.w(`ChatMessage ${message.html ? 'html not supported' : 'without mapping to timeline entry type'}`)();
  return undefined;
}

function linkSource(message: ChatMessageData, main: TimelineEntry): LinkSource {
  const { groupInfo, roomJid, senderJid, targetJid } = main;
  return {
    groupInfo,
    roomJid,
    senderJid,
    targetJid,
    originalMessageStableId: message.stableId,
    originalMessageSenderId: message.senderId,
    reactions: message.chatMessageReactions,
    associateMessage: message,
  };
}

function linkEntry(
  reader: Reader,
  embed: Data<ChatMessageEmbed>,
  index: number,
  message: ChatMessageData,
  main: TimelineEntry,
): TimelineEntry | undefined {
  const { contentFragment, chatMessageEmbedType, extractedFragment, url } = embed;
  if (!contentFragment || !message.text?.includes(contentFragment)) return undefined;
  if (chatMessageEmbedType === 'LocalDocument') {
    const isId = Number.parseInt(extractedFragment ?? '', 10) > 0;
    if (!isId || !url) return undefined;
    const title = shownName(embed.title || embed.fileName) || undefined;
    const id = `#d${extractedFragment}`;
    return new DocumentTimelineEntry(id, main.date, url, 'PlainText', undefined, title, main.groupInfo);
  }
  if (!hasPreview(embed)) return undefined;
  const preview = linkPreviewOf(embed, message, reader);
  const referenceId = `#d${message.stableId}i${index}`;
  return new ChatLinkTimelineEntry(referenceId, main.date, preview, linkSource(message, main), index);
}
