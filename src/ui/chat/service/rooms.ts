import type {
  ChatRoomInfo,
  ChatRoomListUpdate,
  ChatRoomUserConfigChange,
} from '../../../api/messages/chat-rooms';
import { EqualityHelper } from '../../../foundation/contract/equality';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import { JidHelper } from '../../../foundation/contract/jids';
import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('ChatRooms');

/** The user's rooms as the server describes them, by lower-case address. */
export class ChatRooms {
  readonly onChatRooms = new DataEventDispatcher<ReadonlyMap<string, ChatRoomInfo>>();
  readonly onChatRoomUserConfig = new DataEventDispatcher<ReadonlyMap<string, ChatRoomUserConfigChange>>();
  private remote: readonly ChatRoomInfo[] = [];

  get(jid: string | undefined): ChatRoomInfo | undefined {
    return this.onChatRooms.value?.get(JidHelper.getBareJidLowerCase(jid));
  }

  update({ addedUpdated = [], removed = [] }: Partial<ChatRoomListUpdate>): void {
    const rooms = new Map(this.onChatRooms.value);
    const gone = removed.filter(({ jId }) => rooms.delete(JidHelper.getBareJidLowerCase(jId)));
    const news = addedUpdated.filter(
      (room) => !room.equals(rooms.get(JidHelper.getBareJidLowerCase(room.jId))),
    );
    for (const room of news) rooms.set(JidHelper.getBareJidLowerCase(room.jId), room);
    if (this.onChatRooms.triggered && !gone.length && !news.length) return;
    log.d(`Chatrooms added/updated: [${namesOf(news)}]; removed: [${namesOf(gone)}]`)();
    this.onChatRooms.trigger(rooms);
  }

  /** Rooms of other servers always come as the complete list. */
  updateRemote(rooms: readonly ChatRoomInfo[]): void {
    const removed = this.remote.filter(({ jId }) => !rooms.some((room) => room.jId === jId));
    this.remote = rooms;
    if (rooms.length || removed.length) this.update({ addedUpdated: [...rooms], removed });
  }

  updateUserConfig(change: ChatRoomUserConfigChange): void {
    const jid = JidHelper.getBareJidLowerCase(change.chatRoomJid);
    const { value } = this.onChatRoomUserConfig;
    if (EqualityHelper.equals(value?.get(jid), change)) return;
    this.onChatRoomUserConfig.trigger(new Map(value).set(jid, change));
  }
}

const namesOf = (rooms: readonly ChatRoomInfo[]) => rooms.map(({ name }) => name).join();
