import type { Data } from '#api/contract/messages';
import type { ChatMessageEmbed } from '#api/messages/chat-messages';
import { shownName } from '#foundation/contract/formats';
import { linkOfOthers } from '#ui/frame/shared/web-page';
import { fileAddress } from '#ui/widgets/file-address';
import type { ChatMessageData } from '../contract/chat-message';

/** A piece of a message: plain text, or something that the text stands for. */
export type MessagePart = string | Data<ChatMessageEmbed>;

/** The text in its order, with each embed in the place of its fragment. */
export function splitText(text = '', embeds: readonly Data<ChatMessageEmbed>[] = []): readonly MessagePart[] {
  const parts: MessagePart[] = [];
  let rest = text;
  for (const embed of embeds) {
    const { contentFragment } = embed;
    const start = contentFragment ? rest.indexOf(contentFragment) : -1;
    if (!contentFragment || start < 0) continue;
    if (start) parts.push(rest.slice(0, start));
    parts.push(embed);
    rest = rest.slice(start + contentFragment.length);
  }
  return rest ? [...parts, rest] : parts;
}

/** Has an entry of its own below the message; everything else stands in the text alone. */
export const hasPreview = (embed: Data<ChatMessageEmbed>): boolean =>
  embed.chatMessageEmbedType === 'RemoteUrl' &&
  !embed.html &&
  !!(embed.thumbUrl || embed.trustedThumbnailUrl || embed.previewMimeType);

/** The preview of a file says more than its address. */
const isFile = (part: MessagePart) => typeof part !== 'string' && !!part.fileName && hasPreview(part);

export function parseTextContent({ text, chatMessageEmbeds }: ChatMessageData): readonly MessagePart[] {
  const parts = withoutFiles(splitText(text, chatMessageEmbeds));
  return parts.some((part) => typeof part !== 'string' || part.trim()) ? parts : [];
}

/** A file that stood in a line of its own leaves none behind. */
function withoutFiles(parts: readonly MessagePart[]): readonly MessagePart[] {
  const left: MessagePart[] = [];
  for (const part of parts) {
    const before = left.at(-1);
    if (!isFile(part)) left.push(part);
    else if (typeof before === 'string') left.splice(-1, 1, before.replace(/\n$/, ''));
  }
  return left.filter(Boolean);
}

export function textOf(part: MessagePart): string {
  if (typeof part === 'string') return part;
  const { chatMessageEmbedType, contentFragment = '', extractedFragment, fileName, title } = part;
  if (fileName) return shownName(fileName) || contentFragment;
  switch (chatMessageEmbedType) {
    case 'UserMention':
      // Some servers name people with the sign before them, others without.
      return title ? `@${shownName(title).replace(/^@/, '')}` : contentFragment;
    case 'CodeBlockInline':
    case 'CodeBlockLarge':
      return extractedFragment || contentFragment;
    case 'RemoteUrl':
      return contentFragment;
    default:
      return title ?? contentFragment;
  }
}

/** So much of a text is laid out at once; the time for it grows with the square of the length. */
const mostShown = 10_000;

/** The first part of a long text; no letter is cut in half. */
export const beginningOf = (text: string, length = mostShown): string =>
  text.length > length ? `${text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '')}…` : text;

/** The first parts of a long message. */
export function firstParts(parts: readonly MessagePart[]): readonly MessagePart[] {
  let left = mostShown;
  const shown: MessagePart[] = [];
  for (const part of parts) {
    const text = typeof part === 'string' ? part : (part.extractedFragment ?? part.contentFragment ?? '');
    if (text.length > left) return [...shown, beginningOf(text, left)];
    left -= text.length;
    shown.push(part);
  }
  return parts;
}

/** The message as people read it, with names in place of addresses. */
export const wordsOf = (message: ChatMessageData): string => parseTextContent(message).map(textOf).join('');

/** All that was sent in one line, for lists and notifications. */
export const lineOf = ({
  text,
  chatMessageEmbeds = [],
}: Pick<ChatMessageData, 'text' | 'chatMessageEmbeds'>): string =>
  splitText(text, chatMessageEmbeds).map(textOf).join('').trim() ||
  chatMessageEmbeds.map(textOf).filter(Boolean).join(', ');

/** What an answer quotes; without words, the message is its files. */
export function quoteOf(message: ChatMessageData): string {
  const names = (message.chatMessageEmbeds ?? []).flatMap(({ fileName }) => shownName(fileName) || []);
  return wordsOf(message).trim() || names.join(', ');
}

/** Enough to tell a message from all others. */
export const shortQuoteOf = (message: ChatMessageData): string =>
  beginningOf(quoteOf(message) || (message.text ?? ''), 200);

/** A file has nothing to edit, and a poll is asked again with other words. */
export const isEditable = (message: ChatMessageData): boolean => !message.vote && !!wordsOf(message).trim();

/** The address, if a click may lead there: whoever writes a message chooses it. */
export function safeUrl(address: string | undefined): string | undefined {
  const url = URL.parse(address ?? '');
  return url && ['http:', 'https:', 'mailto:', 'tel:'].includes(url.protocol) ? url.href : undefined;
}

/** A picture as the server keeps it, for what is loaded without a click: whoever has sent it chose all its other addresses. */
export const thumbnailOf = ({ urlMimeType, trustedThumbnailUrl }: Data<ChatMessageEmbed>) =>
  /^image\//i.test(urlMimeType ?? '') ? safeUrl(trustedThumbnailUrl) : undefined;

interface Linked {
  readonly url?: string;
  readonly fileName?: string;
  readonly trustedUrl: boolean;
  readonly mimeType?: string;
}

/** Where a click on a link or a file leads. The kind of a file counts only where the server has looked at it. */
export function linkAddress(
  { url, fileName, trustedUrl, mimeType }: Linked,
  baseUrl: string | undefined,
): string | undefined {
  const safe = safeUrl(url);
  return safe && fileName && trustedUrl ? fileAddress(safe, mimeType) : safe && linkOfOthers(safe, baseUrl);
}
