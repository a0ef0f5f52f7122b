import type { LoginService } from '../../../api/contract/login';
import type { Remover } from '../../../foundation/contract/events';
import { JidHelper } from '../../../foundation/contract/jids';
import type { ChatService, NewChatMessage } from '../../chat/contract/chat';
import type { ChatMessageData } from '../../chat/contract/chat-message';
import type { RoomService } from '../../chat/contract/rooms';
import type {
  ChatNotificationService,
  ChatNotificationSource,
  PresenceTransition,
} from '../../notifications/contract/chat-notifications';
import type { NotificationText } from '../../notifications/contract/notification';
import type { NotificationService } from '../../notifications/contract/notifications';
import type { ChatStatus, PersonPresence, PresenceService } from '../contract/presence';

const transitions: Readonly<Partial<Record<ChatStatus, PresenceTransition>>> = {
  Online: 'online',
  Away: 'away',
  Dnd: 'away',
  OnThePhone: 'away',
  Offline: 'offline',
};

export interface NotificationSources {
  readonly chat: Pick<ChatService, 'onNewChatMessages'>;
  readonly presence: Pick<PresenceService, 'getPersonPresenceCached' | 'onPersonPresenceUpdate'>;
  readonly rooms: Pick<RoomService, 'getChatRoomPresenceCached'>;
  readonly login: Pick<LoginService, 'user'>;
  readonly told: ChatNotificationService;
  readonly notifications: Pick<NotificationService, 'removeMatches'>;
  readonly now: () => number;
}

/** Tells the user who writes, who comes and goes, and who wants to become a contact. */
export class PresenceNotifications {
  /** What was last seen of everybody; whoever is new has not changed. */
  private readonly statuses = new Map<string, PresenceTransition | undefined>();
  private readonly invitations = new Set<string>();
  private readonly removers: readonly Remover[];

  constructor(private readonly sources: NotificationSources) {
    const { chat, presence } = sources;
    this.removers = [
      chat.onNewChatMessages.on((news) => this.tellMessage(news)),
      presence.onPersonPresenceUpdate.on((persons) => {
        for (const person of persons) {
          this.tellStatus(person);
          this.tellInvitation(person);
        }
      }),
    ];
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private tellMessage({ unread, message }: NewChatMessage): void {
    if (!unread) return;
    const source = this.sourceOf(message);
    const invite = message.chatRoomInvite;
    if (!invite) this.sources.told.publishChatMessage(message, source);
    else {
      const roomJid = invite.chatRoomJid;
      const room = {
        ...source,
        roomJid,
        inviterOriginalJid: invite.inviterOriginalJid || message.originalSourceJid,
      };
      this.sources.told.publishChatRoomInvite(
        inviteText(invite, this.nameOfRoom(roomJid)),
        room,
        invite.inviteType === 'Decline',
      );
    }
  }

  private sourceOf({
    originalSourceJid,
    sourceJid = '',
    groupChat,
    date,
  }: ChatMessageData): ChatNotificationSource {
    const person = this.sources.presence.getPersonPresenceCached(originalSourceJid || sourceJid);
    const roomJid = groupChat ? JidHelper.getBareJid(sourceJid) : undefined;
    return {
      timestamp: date,
      ...namesOf(person),
      presenceJid: person?.jid ?? (groupChat ? originalSourceJid : JidHelper.getBareJid(sourceJid)),
      groupChat,
      roomJid,
      roomName: this.nameOfRoom(roomJid),
      displayName: groupChat ? JidHelper.getRessource(sourceJid) : undefined,
    };
  }

  private nameOfRoom(jid: string | undefined): string | undefined {
    return jid ? this.sources.rooms.getChatRoomPresenceCached(jid)?.name : undefined;
  }

  private tellStatus(person: PersonPresence): void {
    const { jid, chatStatus } = person;
    if (!jid || !chatStatus) return;
    const key = JidHelper.getBareJidLowerCase(jid);
    const [before, now] = [this.statuses.get(key), transitions[chatStatus]];
    this.statuses.set(key, now);
    if (!before || !now || before === now || this.isMe(jid)) return;
    this.sources.told.publishOnlineNotification(now, this.about(person));
  }

  private tellInvitation(person: PersonPresence): void {
    const { jid, contact } = person;
    if (!jid || !!contact?.pendingIn === this.invitations.has(jid)) return;
    if (contact?.pendingIn) {
      this.invitations.add(jid);
      this.sources.told.publishChatBuddyInvitation(this.about(person));
      return;
    }
    this.invitations.delete(jid);
    this.sources.notifications.removeMatches(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatBuddyInvitation' && JidHelper.bareJidEquals(chatInfo?.presenceJid, jid),
    );
  }

  private about(person: PersonPresence): ChatNotificationSource {
    return { timestamp: this.sources.now(), ...namesOf(person), groupChat: false };
  }

  private isMe(jid: string): boolean {
    return JidHelper.bareJidEquals(jid, this.sources.login.user.value?.userChatId);
  }
}

const namesOf = (person: PersonPresence | undefined) => ({
  presenceJid: person?.jid,
  presencePersonId: person?.personId,
  presenceDisplayName: person?.displayName,
});

type Invite = NonNullable<ChatMessageData['chatRoomInvite']>;

function inviteText({ inviteType, reason, chatRoomJid }: Invite, name: string | undefined): NotificationText {
  const room = name || chatRoomJid;
  if (inviteType === 'Decline') return { key: 'timeline.chatRoom.invite.canceled', args: [room] };
  return reason
    ? { key: 'chat.newChatRoomInvite.withReason', args: [room, reason] }
    : { key: 'chat.newChatRoomInvite', args: [room] };
}
