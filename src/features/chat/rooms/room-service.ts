import { distinctUntilChanged, filter, map, Observable } from 'rxjs';
import type { LoginService } from '#api/contract/login';
import type { ChatRoomInfo } from '#api/messages/chat-rooms';
import { within } from '#features/people/shared/within';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, EventDispatcher, type Remover } from '#foundation/contract/events';
import { filterList, firstValueFrom } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { SettingsStoreService, StoredSetting } from '#ui/frame/contract/settings-store';
import type { ChatService } from '../contract/chat';
import {
  type ChatRoomPresence,
  type RoomGroup,
  type RoomList,
  type RoomMemberList,
  type RoomNotificationType,
  type RoomSearchResult,
  RoomService,
} from '../contract/rooms';
import {
  emptyMemberList,
  maySendIn,
  newRoomPresence,
  onlyThose,
  searchFieldValues,
  withInfo,
  withMembers,
  withoutMember,
} from './room-presence';

type NotificationTypes = Readonly<Record<string, RoomNotificationType>>;

interface Surroundings {
  readonly chat: ChatService;
  readonly login: Pick<LoginService, 'user'>;
  readonly store: Pick<SettingsStoreService, 'dataEvent'>;
  readonly clock: Clock;
}

const log = getLogger('RoomService');
const batchMsecs = 1;

export class RoomServiceImpl extends RoomService {
  readonly onRoomList = new DataEventDispatcher<RoomList>();
  readonly roomPresences = new DataEventDispatcher<ReadonlyMap<string, ChatRoomPresence>>(new Map());
  readonly roomMemberLists = new DataEventDispatcher<ReadonlyMap<string, RoomMemberList>>(new Map());
  readonly onRoomPresenceChanged = new EventDispatcher<ChatRoomPresence>();
  readonly onRoomMemberListChanged = new EventDispatcher<RoomMemberList>();
  readonly userDomain = new DataEventDispatcher<string>();
  readonly hideParticipantsFor: StoredSetting<ReadonlySet<string>>;

  private readonly notificationTypes: StoredSetting<NotificationTypes>;
  private readonly taskNotificationTypes: StoredSetting<NotificationTypes>;
  /** The newest state, of which the events tell a little later. */
  private presences = new Map<string, ChatRoomPresence>();
  private members = new Map<string, RoomMemberList>();
  /** Who was in each room when this session began, which the server tells anew. */
  private membersBefore: ReadonlyMap<string, RoomMemberList> = new Map();
  private pendingBatch: Remover | undefined;
  private readonly removers: readonly Remover[];

  constructor(private readonly around: Surroundings) {
    super();
    const { chat, login, store } = around;
    const types = (key: string) =>
      store.dataEvent<NotificationTypes>({ key, storeLocation: 'Server', defaultValue: {} });
    this.notificationTypes = types('RoomGeneralNotification');
    this.taskNotificationTypes = types('RoomTaskNotification');
    this.hideParticipantsFor = store.dataEvent<ReadonlySet<string>>({
      key: 'hideParticipantsFor',
      storeLocation: 'Server',
      defaultValue: new Set(),
      toJson: (jids) => [...jids],
      fromJson: (json) => new Set(json as string[]),
    });
    const setAll = (change: (room: ChatRoomPresence) => Partial<ChatRoomPresence>) => {
      for (const jid of this.presences.keys()) this.changePresence(jid, change);
    };
    this.removers = [
      login.user.on((user) => {
        this.userDomain.triggerIfChanged(JidHelper.getDomain(user?.userChatId));
        // Somebody who only phones never gets a list of rooms.
        if (user && !user.userChatId) this.updateRooms(new Map());
      }),
      chat.onChatRooms.on((rooms) => this.updateRooms(rooms)),
      chat.onRecentMessages.on(({ room }) => setAll(({ jid }) => ({ lastMessage: room.get(jid) }))),
      chat.onChatRoomUserConfig.on((configs) =>
        setAll(({ jid }) => ({ notificationFlags: configs.get(jid)?.notificationFlags })),
      ),
      chat.onSubscribed.on((subscribed) => {
        if (subscribed) this.membersBefore = new Map(this.members);
      }),
      chat.onRoomMemberPresenceUpdate.on((updates) => {
        const byRoom = Map.groupBy(updates, ({ roomChatId }) => JidHelper.getBareJidLowerCase(roomChatId));
        for (const [jid, news] of byRoom) {
          this.updateChatroomMemberList(jid, (list) => {
            const isOutdated = this.membersBefore.get(jid) === list;
            return withMembers(
              isOutdated ? onlyThose(list, news) : list,
              news,
              this.ownJid,
              around.clock.now(),
            );
          });
        }
      }),
      chat.onChatRoomRemovedFromRoom.on((removal) =>
        this.updateChatroomMemberList(removal.chatRoomJid, (list) =>
          withoutMember(list, removal, this.ownJid, around.clock.now()),
        ),
      ),
      chat.onChatRoomAffiliationRoleChange.on(({ chatRoomJid, updatedJid, newAffiliation, newRole }) =>
        this.updateChatroomMemberList(chatRoomJid, (list) => {
          const nick = JidHelper.getRessource(updatedJid);
          const member = list.joinedUserPresences.find((one) => one.nick === nick);
          if (!member) return undefined;
          const { presence } = member;
          const news = { affiliation: newAffiliation, role: newRole };
          return withMembers(list, [Object.assign(presence.deepCopy(), news)], this.ownJid, 0);
        }),
      ),
      chat.onUnreadMessagesChange.on((jid) => void this.updateUnread(jid)),
      this.notificationTypes.on((all) => setAll(({ jid }) => ({ notificationType: all[jid] }))),
      this.taskNotificationTypes.on((all) => setAll(({ jid }) => ({ taskNotificationType: all[jid] }))),
    ];
  }

  destroy(): void {
    this.pendingBatch?.();
    for (const remove of this.removers) remove();
    for (const setting of [this.notificationTypes, this.taskNotificationTypes, this.hideParticipantsFor]) {
      setting.destroy();
    }
  }

  private get ownJid(): string | undefined {
    return this.around.login.user.value?.userChatId;
  }

  private updateRooms(rooms: ReadonlyMap<string, ChatRoomInfo>): void {
    for (const jid of this.presences.keys()) {
      if (rooms.has(jid)) continue;
      this.presences.delete(jid);
      // Without a connection, nobody has told that the user was removed.
      if (this.members.get(jid)?.myNick)
        this.updateChatroomMemberList(jid, (list) => ({ ...list, myNick: undefined, myPresence: undefined }));
    }
    for (const [jid, info] of rooms) {
      if (this.presences.has(jid)) this.changePresence(jid, (room) => withInfo(room, info));
      else this.addRoom(jid, info);
    }
    const groups = new Set([...rooms.values()].flatMap(({ categories = [] }) => categories));
    this.onRoomList.triggerIfChanged({
      rooms: [...rooms.values()],
      groups: Array.from(groups, (name) => ({ name: name ?? '' })),
    });
    this.sendUpdates();
  }

  private addRoom(jid: string, info: ChatRoomInfo): void {
    const { chat } = this.around;
    this.presences.set(jid, {
      ...newRoomPresence(info),
      lastMessage: chat.onRecentMessages.value?.room.get(jid),
      notificationFlags: chat.onChatRoomUserConfig.value?.get(jid)?.notificationFlags,
      notificationType: this.notificationTypes.value[jid],
      taskNotificationType: this.taskNotificationTypes.value[jid],
    });
    void this.updateUnread(jid);
    // The members of a room may have been told before the room itself.
    if (this.members.has(jid)) this.updateChatroomMemberList(jid, (list) => list);
  }

  private async updateUnread(jid: string): Promise<void> {
    const numberOfNotifications = await this.around.chat.getNumberOfUnreadMessages(jid);
    this.changePresence(jid, () => ({ numberOfNotifications }));
  }

  private updateChatroomMemberList(
    roomJid: string | undefined,
    update: (list: RoomMemberList) => RoomMemberList | undefined,
  ): void {
    const jid = JidHelper.getBareJidLowerCase(roomJid);
    const list = update(this.members.get(jid) ?? emptyMemberList(jid));
    if (!list) return;
    this.members.set(jid, list);
    const { myNick } = list;
    const entered = !!myNick && this.presences.get(jid)?.joined === false;
    this.changePresence(jid, (room) => ({
      myNick,
      joined: !!myNick,
      joinTimestamp: myNick ? (room.joinTimestamp ?? this.around.clock.now()) : undefined,
      onlineUsersCount: myNick ? list.onlineUsersCount : 0,
      voiceConferenceParticipantsCount: list.voiceConferenceParticipantsCount,
      sendMessageAccess: maySendIn(list),
    }));
    this.sendUpdates();
    if (entered) this.around.chat.requestRoomRecents([jid]);
  }

  private changePresence(jid: string, change: (room: ChatRoomPresence) => Partial<ChatRoomPresence>): void {
    const room = this.presences.get(jid);
    if (!room) return;
    const changed = { ...room, ...change(room) };
    if (EqualityHelper.equals(room, changed)) return;
    this.presences.set(jid, changed);
    this.sendUpdates();
  }

  /** All that changes at about the same time is told once. */
  private sendUpdates(): void {
    this.pendingBatch ??= this.around.clock.after(batchMsecs, () => {
      this.pendingBatch = undefined;
      const [rooms, lists] = [this.roomPresences.value, this.roomMemberLists.value];
      const changedRooms = [...this.presences].filter(([jid, room]) => rooms?.get(jid) !== room);
      const changedLists = [...this.members].filter(([jid, list]) => lists?.get(jid) !== list);
      this.roomPresences.trigger(new Map(this.presences));
      if (changedLists.length) this.roomMemberLists.trigger(new Map(this.members));
      for (const [, room] of changedRooms) this.onRoomPresenceChanged.trigger(room);
      for (const [, list] of changedLists) this.onRoomMemberListChanged.trigger(list);
    });
  }

  getChatRoomPresenceCached(jid: string): ChatRoomPresence | undefined {
    return this.presences.get(JidHelper.getBareJidLowerCase(jid));
  }

  async getChatRoomPresence(timeoutMsecs: number, jid: string): Promise<ChatRoomPresence | undefined> {
    return firstValueFrom(this.observeChatRoomPresence(timeoutMsecs, jid));
  }

  observeChatRoomPresence(timeoutMsecs: number, jid: string): Observable<ChatRoomPresence> {
    // A room that keeps its existence from others takes leave of them, too.
    const leave = (room: ChatRoomPresence) => (room.joined ? { ...room, joined: false } : room);
    return follow(this.roomPresences, jid, leave).pipe(within(timeoutMsecs, `room ${jid}`));
  }

  getChatRoomMemberListCached(jid: string): RoomMemberList | undefined {
    return this.members.get(JidHelper.getBareJidLowerCase(jid));
  }

  observeChatRoomMemberList(timeoutMsecs: number, jid: string): Observable<RoomMemberList> {
    return follow(this.roomMemberLists, jid).pipe(within(timeoutMsecs, `members of ${jid}`));
  }

  observePresenceList(
    timeoutMsecs: number,
    searchTerm: string,
    maxResults = Number.POSITIVE_INFINITY,
  ): Observable<RoomSearchResult> {
    return this.roomPresences.observe().pipe(
      // Before the server has told of any room, nobody knows that there are none.
      filter(() => this.onRoomList.triggered),
      map((rooms) => this.search([...rooms.values()], searchTerm, maxResults)),
      distinctUntilChanged<RoomSearchResult>(EqualityHelper.equals),
      within(timeoutMsecs, 'rooms'),
    );
  }

  private search(
    rooms: readonly ChatRoomPresence[],
    searchTerm: string,
    maxResults: number,
  ): RoomSearchResult {
    const { filteredList: presences, haveMore } = filterList(
      rooms,
      searchTerm,
      [searchFieldValues],
      maxResults,
    );
    const isUsed = ({ name }: RoomGroup) =>
      presences.some(({ chatRoomInfo }) => chatRoomInfo.categories?.includes(name));
    return { presences, haveMore, groups: (this.onRoomList.value?.groups ?? []).filter(isUsed) };
  }

  async setGeneralRoomNotificationType(jid: string, type: RoomNotificationType): Promise<void> {
    await setType(this.notificationTypes, jid, type);
  }

  async setTaskRoomNotificationType(jid: string, type: RoomNotificationType): Promise<void> {
    await setType(this.taskNotificationTypes, jid, type);
  }
}

async function setType(
  setting: StoredSetting<NotificationTypes>,
  roomJid: string,
  type: RoomNotificationType,
): Promise<void> {
  const jid = JidHelper.getBareJidLowerCase(roomJid);
  if (setting.value[jid] === type) return;
  await setting.update((all) => ({ ...all, [jid]: type }));
  log.d(`Notifications of ${jid}: ${type}`)();
}

/** Whatever a map holds under an address, from the first value on; tells what becomes of one that is taken away. */
function follow<T>(
  source: DataEventDispatcher<ReadonlyMap<string, T>>,
  jid: string,
  takenAway = (last: T): T => last,
): Observable<T> {
  const wanted = JidHelper.getBareJidLowerCase(jid);
  return new Observable<T>((subscriber) => {
    let last: T | undefined;
    return source.on((all) => {
      last = all.get(wanted) ?? (last && takenAway(last));
      if (last) subscriber.next(last);
    });
  }).pipe(distinctUntilChanged());
}
