/*
 * Finds the parts of a message text that deserve special display and describes each by its kind.
 * One regular expression cuts out the candidates in the order of the text, then describe decides
 * by their first characters, and candidates it cannot resolve are left out.
 */
import { ChatMessageEmbed } from '#api/messages/chat-messages';
import type { FileStore } from '../files/store';
import type { ChatUser } from './users';

/**
 * The order matters: three backticks are tried before a single one. Code is consumed as a whole,
 * so a link inside it gives no embed of its own.
 */
const special = /```[\s\S]+?```|`[^`\n]+`|https?:\/\/\S+|@[\w.-]+@[\w.-]+\w|#v\d+\b/g;

/** The parts of a text that stand for something: links, files that were uploaded, people, code. */
export function findEmbeds(
  text: string,
  users: ReadonlyMap<string, ChatUser>,
  files: FileStore,
): ChatMessageEmbed[] {
  return [...text.matchAll(special)].flatMap(([contentFragment]) => {
    const embed = describe(contentFragment, users, files);
    return embed ? ChatMessageEmbed.of({ contentFragment, ...embed }) : [];
  });
}

function describe(
  fragment: string,
  users: ReadonlyMap<string, ChatUser>,
  files: FileStore,
): Partial<ChatMessageEmbed> | undefined {
  if (fragment.startsWith('```')) {
    return { chatMessageEmbedType: 'CodeBlockLarge', extractedFragment: fragment.slice(3, -3).trim() };
  }
  if (fragment.startsWith('`')) {
    return { chatMessageEmbedType: 'CodeBlockInline', extractedFragment: fragment.slice(1, -1) };
  }
  // Both '#' and 'v' are cut off: '#v123' gives '123'.
  if (fragment.startsWith('#'))
    return { chatMessageEmbedType: 'CallId', extractedFragment: fragment.slice(2) };
  if (fragment.startsWith('@')) {
    // A mention of somebody unknown stays plain text.
    const title = users.get(fragment.slice(1).toLowerCase())?.name;
    return title ? { chatMessageEmbedType: 'UserMention', title } : undefined;
  }
  const url = URL.parse(fragment);
  if (!url) return undefined;
  // Whether a link counts as an uploaded file depends on its id and key leading to a slot that
  // holds one, not on its host.
  const file = files.findSlot(url.searchParams.get('id'), url.searchParams.get('key'))?.file;
  const link = { chatMessageEmbedType: 'RemoteUrl', url: fragment, extractedFragment: fragment } as const;
  if (!file) return { ...link, title: url.hostname };
  const { name: fileName, mimeType: urlMimeType } = file;
  const preview = { previewMimeType: urlMimeType, trustedPreviewUrl: fragment };
  const isImage = urlMimeType.startsWith('image/');
  return {
    ...link,
    ...preview,
    fileName,
    urlMimeType,
    trustedUrl: true,
    title: fileName,
    trustedThumbnailUrl: isImage ? fragment : undefined,
  };
}
