import type { ChatService, RecentChatMessages } from '#features/chat/contract/chat';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import type { RoomService } from '#features/chat/contract/rooms';
import {
  DataEventDispatcher,
  EventDispatcher,
  type Remover,
  readingPaceMsecs,
} from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import type { PresenceService } from '../contract/presence';
import {
  loadingRecentChats,
  type RecentChatsList,
  RecentChatsService,
  type RecentsEntry,
} from '../contract/recents';

export class RecentChatsServiceImpl extends RecentChatsService {
  private readonly list = new DataEventDispatcher<RecentChatsList>(loadingRecentChats);
  readonly onRecentChats = this.list.expose();
  private readonly removers: Remover[];
  private readonly news = new EventDispatcher();

  private partners: ReadonlySet<string> = new Set();

  constructor(
    private readonly chat: Pick<ChatService, 'onRecentMessages'>,
    private readonly presence: Pick<
      PresenceService,
      'getPersonPresenceCached' | 'onPersonPresenceUpdate' | 'onPresenceContactList'
    >,
    private readonly rooms: Pick<RoomService, 'getChatRoomPresenceCached' | 'roomPresences'>,
  ) {
    super();
    const update = () => this.news.trigger();
    this.removers = [
      this.news.rateLimited(readingPaceMsecs, () => this.update()),
      chat.onRecentMessages.on(update),
      presence.onPersonPresenceUpdate.on((persons) => {
        if (persons.some(({ jid }) => jid && this.partners.has(JidHelper.getBareJidLowerCase(jid)))) update();
      }),
      rooms.roomPresences.on(update),
    ];
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private update(): void {
    const recents = this.chat.onRecentMessages.value;
    if (!recents) return;
    const entries = [...this.personEntries(recents), ...this.roomEntries(recents)];
    const allChats = entries.sort((a, b) => b.timestamp - a.timestamp);
    this.list.trigger({
      loading: recents.loading,
      allChats,
      personChats: allChats.filter(({ room }) => !room),
      roomChats: allChats.filter(({ room }) => room),
    });
  }

  private personEntries({ sentByJid, receivedByJid }: RecentChatMessages): RecentsEntry[] {
    this.partners = new Set([...sentByJid.keys(), ...receivedByJid.keys()]);
    return [...this.partners].map((jid) => {
      const [sent, received] = [sentByJid.get(jid), receivedByJid.get(jid)];
      const meIsSender = (sent?.date ?? 0) > (received?.date ?? 0);
      const personPresence = this.presence.getPersonPresenceCached(jid);
      return {
        ...entryOf(jid, meIsSender ? sent : received, meIsSender),
        name: personPresence?.displayName || jid,
        personPresence,
        room: false,
        unread: personPresence?.numberOfUnreadMessages ?? 0,
        pendingIncomingRequest: !!personPresence?.contact?.pendingIn,
      };
    });
  }

  private roomEntries({ room: messages }: RecentChatMessages): RecentsEntry[] {
    return [...messages].map(([jid, message]) => {
      const roomPresence = this.rooms.getChatRoomPresenceCached(jid);
      const nick = roomPresence?.myNick;
      return {
        ...entryOf(jid, message, !!nick && !!message.sourceJid?.endsWith(`/${nick}`)),
        name: roomPresence?.name || jid,
        roomPresence,
        room: true,
        unread: roomPresence?.numberOfNotifications ?? 0,
        pendingIncomingRequest: false,
      };
    });
  }
}

const entryOf = (jid: string, msg: ChatMessageData | undefined, meIsSender: boolean) => ({
  jid,
  msg,
  meIsSender,
  timestamp: msg?.date ?? 0,
});
