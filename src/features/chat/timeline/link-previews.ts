import type { Data } from '#api/contract/messages';
import type { ChatMessageEmbed } from '#api/messages/chat-messages';
import type { LinkPreview, LinkType } from '#features/timeline/contract/entries';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { isOurs } from '#ui/frame/shared/web-page';
import type { ChatMessageData } from '../contract/chat-message';

const archives = ['application/zip', 'application/x-zip-compressed', 'application/x-rar-compressed'];

function linkTypeOf(mimeType: string): LinkType {
  if (mimeType === 'text/html' || mimeType === 'application/octet-stream') return 'Website';
  if (mimeType === 'application/pdf') return 'Pdf';
  if (archives.includes(mimeType)) return 'Archive';
  const families = { 'image/': 'Image', 'text/': 'Text', 'video/': 'Video', 'audio/': 'Audio' } as const;
  return Object.entries(families).find(([start]) => mimeType.startsWith(start))?.[1] ?? 'Unknown';
}

const playable: readonly LinkType[] = ['Image', 'Video', 'Audio'];

/** Who reads the message, and through which server. */
export interface Reader {
  readonly ownJid: string | undefined;
  readonly baseUrl: string | undefined;
}

/** What is shown of a link or a file in a message. */
export function linkPreviewOf(
  embed: Data<ChatMessageEmbed>,
  message: ChatMessageData,
  { ownJid, baseUrl }: Reader,
): LinkPreview {
  const { url = '', description, trustedUrl, contentFragment } = embed;
  const domain = JidHelper.getDomain(ownJid);
  const isOfCompany = (address = '') =>
    isOurs(address, baseUrl) || (!!domain && `.${URL.parse(address)?.hostname}`.endsWith(`.${domain}`));
  return {
    title: shownName(embed.title) || undefined,
    description,
    trustedUrl,
    url,
    mimeType: embed.urlMimeType,
    fileName: shownName(embed.fileName) || undefined,
    contentFragment,
    ...(embed.trustedThumbnailUrl || embed.trustedPreviewUrl || embed.previewMimeType
      ? serverPreview(embed)
      : // Whoever else keeps a picture would learn who reads the message, and when.
        plainPreview(embed, isOfCompany(embed.thumbUrl))),
    local: !!domain && url.toLowerCase().startsWith(`https://${domain}/`),
    shortenUrl: embed.shortenedUrl,
    msgDatabaseId: message.databaseId,
    msgStableId: message.stableId,
  };
}

type Preview = Pick<
  LinkPreview,
  'linkType' | 'trustedThumbnailUrl' | 'trustedPreviewUrl' | 'previewMimeType'
>;

/** The server has looked at the address. */
function serverPreview(embed: Data<ChatMessageEmbed>): Preview {
  const linkType = linkTypeOf((embed.urlMimeType ?? '').trim().toLowerCase());
  const { trustedThumbnailUrl, previewMimeType, trustedUrl, url } = embed;
  const ownUrl = playable.includes(linkType) && trustedUrl ? url : undefined;
  const trustedPreviewUrl = previewMimeType ? embed.trustedPreviewUrl || ownUrl : undefined;
  return { linkType, trustedThumbnailUrl, previewMimeType, trustedPreviewUrl };
}

function plainPreview(embed: Data<ChatMessageEmbed>, loads: boolean): Preview {
  const { urlMimeType = '', extractedFragment, url } = embed;
  const linkType = linkTypeOf(urlMimeType.trim().toLowerCase());
  const thumbUrl = loads ? embed.thumbUrl : undefined;
  if (linkType !== 'Video' && linkType !== 'Audio') return { linkType, trustedThumbnailUrl: thumbUrl };
  return {
    linkType: linkType === 'Audio' && extractedFragment !== url ? 'AudioWithThumbnail' : linkType,
    trustedPreviewUrl: thumbUrl,
    previewMimeType: urlMimeType,
  };
}
