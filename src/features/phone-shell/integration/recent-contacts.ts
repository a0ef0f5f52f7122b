import type { AvatarInfo, AvatarInfoService } from '#features/people/contract/avatar-info';
import type { RecentChatsList, RecentsEntry } from '#features/people/contract/recents';
import { isPersonCard } from '#features/people/contract/vcards';
import type { RecentContact, RecentContacts } from '../bridge/app-bridge';

const mostContacts = 20;
const patience = { timeoutMsecs: 5000 };

/** Whom the phone offers when something is shared; nothing while there are no conversations. */
export async function recentContacts(
  { allChats }: RecentChatsList,
  avatars: Pick<AvatarInfoService, 'getAvatarInfo' | 'getAvatarInfoCached'>,
  ownJid: string | undefined,
): Promise<RecentContacts | undefined> {
  const chats = allChats.slice(0, mostContacts);
  if (!chats.length) return undefined;
  const ownAvatar = async () =>
    avatars.getAvatarInfoCached(undefined, ownJid) ??
    avatars.getAvatarInfo(undefined, ownJid, { ...patience, isRoom: false });
  const [contacts, own] = await Promise.all([
    Promise.all(
      chats.map(async (chat) =>
        toContact(chat, await avatars.getAvatarInfo(undefined, chat.jid, { ...patience, isRoom: chat.room })),
      ),
    ),
    ownJid ? ownAvatar() : undefined,
  ]);
  const ownContact = ownJid
    ? {
        jid: ownJid,
        name: 'YOU',
        room: false,
        ...pictureOf(own),
        latestMessageAt: 0,
        latestMessageByMe: true,
      }
    : undefined;
  return { contacts, ownContact };
}

const toContact = (chat: RecentsEntry, avatar: AvatarInfo | undefined): RecentContact => ({
  jid: chat.jid,
  name: chat.name,
  room: chat.room,
  ...(avatar
    ? pictureOf(avatar)
    : { avatarAttachmentId: chat.roomPresence?.chatRoomInfo.avatarAttachmentId || undefined }),
  latestMessageAt: chat.timestamp,
  latestMessageByMe: chat.meIsSender,
});

function pictureOf(avatar: AvatarInfo | undefined) {
  const card = avatar?.vcard;
  const version = isPersonCard(card) ? Number(card.version) : Number.NaN;
  return {
    avatarAttachmentId: card?.imageAttachementId || undefined,
    avatarAttachmentVersion: Number.isFinite(version) ? version : undefined,
    avatarMimeType: card?.imageDataMimeType,
    avatarDataBase64: card?.imageDataBase64,
  };
}
