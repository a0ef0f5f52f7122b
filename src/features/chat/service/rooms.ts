import {
  ChatRoomInfo,
  type ChatRoomListUpdate,
  type ChatRoomUserConfigChange,
} from '#api/messages/chat-rooms';
import type { LocalCacheService } from '#features/people/shared/local-cache-service';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';

const log = getLogger('ChatRooms');

const cacheKey = 'chatRooms';
/** Whatever else is to be sent waits as long. */
const listMsecs = 3000;
const keyOf = ({ jId }: Pick<ChatRoomInfo, 'jId'>) => JidHelper.getBareJidLowerCase(jId);

/** The user's rooms as the server describes them, by lower-case address. */
export class ChatRooms {
  readonly onChatRooms = new DataEventDispatcher<ReadonlyMap<string, ChatRoomInfo>>();
  readonly onChatRoomUserConfig = new DataEventDispatcher<ReadonlyMap<string, ChatRoomUserConfigChange>>();
  private remote: readonly ChatRoomInfo[];
  /** Until then, the rooms are those of the last session, of which some may have gone since. */
  private readonly listed = new DataEventDispatcher(false);

  constructor(
    private readonly cache: LocalCacheService | undefined,
    private readonly onGone: (room: ChatRoomInfo) => void,
  ) {
    const known =
      cache?.read<{ rooms: readonly ChatRoomInfo[] }>(cacheKey, { rooms: ChatRoomInfo }).rooms ?? [];
    this.remote = known.filter(({ remote }) => remote);
    if (known.length) this.onChatRooms.trigger(new Map(known.map((room) => [keyOf(room), room])));
  }

  get(jid: string | undefined): ChatRoomInfo | undefined {
    return this.onChatRooms.value?.get(JidHelper.getBareJidLowerCase(jid));
  }

  startSession(): void {
    this.listed.trigger(false);
  }

  /** The first list of a session is complete, apart from the rooms of other servers. */
  receiveList({ addedUpdated = [], removed = [] }: Partial<ChatRoomListUpdate>): void {
    const known = this.listed.value ? [] : [...(this.onChatRooms.value?.values() ?? [])];
    const gone = known.filter(
      (room) => !room.remote && !addedUpdated.some((other) => keyOf(other) === keyOf(room)),
    );
    this.updateChatRooms({ addedUpdated, removed: [...removed, ...gone] });
    this.listed.triggerIfChanged(true);
  }

  /** As they are by now: a new session has to list its rooms first. */
  async present(): Promise<ReadonlyMap<string, ChatRoomInfo>> {
    await PromiseHelper.timeoutPromise(this.listed.awaitValue(true), listMsecs).catch(() => {});
    return this.onChatRooms.value ?? new Map();
  }

  updateChatRooms({ addedUpdated = [], removed = [] }: Partial<ChatRoomListUpdate>): void {
    const rooms = new Map(this.onChatRooms.value);
    const gone = removed.filter((room) => rooms.delete(keyOf(room)));
    const news = addedUpdated.filter((room) => !room.equals(rooms.get(keyOf(room))));
    for (const room of news) rooms.set(keyOf(room), room);
    if (this.onChatRooms.triggered && !gone.length && !news.length) return;
    log.d(`Chatrooms added/updated: [${namesOf(news)}]; removed: [${namesOf(gone)}]`)();
    this.onChatRooms.trigger(rooms);
    this.cache?.write(cacheKey, { rooms: [...rooms.values()] });
    for (const room of gone) this.onGone(room);
  }

  /** Rooms of other servers always come as the complete list. */
  updateRemote(rooms: readonly ChatRoomInfo[]): void {
    const removed = this.remote.filter(({ jId }) => !rooms.some((room) => room.jId === jId));
    this.remote = rooms;
    if (rooms.length || removed.length) this.updateChatRooms({ addedUpdated: [...rooms], removed });
  }

  updateChatRoomUserConfig(change: ChatRoomUserConfigChange): void {
    const jid = JidHelper.getBareJidLowerCase(change.chatRoomJid);
    const { value } = this.onChatRoomUserConfig;
    if (EqualityHelper.equals(value?.get(jid), change)) return;
    this.onChatRoomUserConfig.trigger(new Map(value).set(jid, change));
  }
}

const namesOf = (rooms: readonly ChatRoomInfo[]) => rooms.map(({ name }) => name).join();
