import type { EntityId } from '#api/contract/messages';
import type { ChatService } from '#features/chat/contract/chat';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { AvatarInfo } from '../contract/avatar-info';

const log = getLogger('AvatarInfoService');

/** Pictures of rooms, each loaded once, and held as data so that other windows and the system can show them. */
export class RoomAvatars {
  private readonly loaded = new Map<number, AvatarInfo>();

  constructor(
    private readonly chat: Pick<ChatService, 'onChatRooms'>,
    private readonly urlOf: (attachmentId: EntityId) => string,
  ) {}

  async getRoomAvatarInfo(jid: string, timeoutMsecs: number): Promise<AvatarInfo | undefined> {
    const room = this.chat.onChatRooms.value?.get(JidHelper.getBareJidLowerCase(jid));
    const id = room?.avatarAttachmentId;
    if (!id) return undefined;
    const known = this.loaded.get(id);
    if (known) return known;
    const url = this.urlOf(id);
    try {
      const response = await fetch(url, { signal: AbortSignal.timeout(timeoutMsecs) });
      const imageDataMimeType = response.headers.get('content-type') ?? '';
      if (!response.ok || !imageDataMimeType.startsWith('image/')) return undefined;
      const imageDataBase64 = toBase64(new Uint8Array(await response.arrayBuffer()));
      const info: AvatarInfo = {
        jid,
        type: 'Person',
        userType: 'NoUser',
        displayName: room.name,
        avatarUrl: url,
        vcard: { contactId: 0, imageAttachementId: id, imageDataMimeType, imageDataBase64 },
      };
      this.loaded.set(id, info);
      return info;
    } catch (error) {
      log.reason(`Failed to download avatar for ${jid}`, error)();
      return undefined;
    }
  }
}

/** In pieces, as a function takes only so many arguments. */
function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += 0x8000) {
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  }
  return btoa(text);
}
