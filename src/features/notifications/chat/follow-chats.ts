import type { LoginService } from '#api/contract/login';
import type { ChatMessage } from '#api/messages/chat-messages';
import type { ChatService } from '#features/chat/contract/chat';
import {
  applyChatMessageUpdate,
  type ChatMessageData,
  senderJid,
} from '#features/chat/contract/chat-message';
import type { RoomService } from '#features/chat/contract/rooms';
import type { ChatStatus, PresenceService } from '#features/people/contract/presence';
import type { Remover } from '#foundation/contract/events';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import type { NotificationText } from '#ui/frame/contract/notification';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type {
  ChatNotificationService,
  ChatNotificationSource,
  PresenceTransition,
} from '../contract/chat-notifications';
import { isWished } from './room-wishes';

export interface ChatNews {
  readonly chat: Pick<
    ChatService,
    | 'onNewChatMessages'
    | 'onCopiedChatMessages'
    | 'onChatMessageUpdated'
    | 'onChatRoomUserConfig'
    | 'incomingInvites'
  >;
  readonly rooms: Pick<RoomService, 'getChatRoomPresenceCached' | 'onRoomPresenceChanged'>;
  readonly presences: Pick<PresenceService, 'onPersonPresenceUpdate' | 'getPersonPresenceCached'>;
  readonly login: Pick<LoginService, 'user'>;
  readonly notifications: Pick<NotificationService, 'removeMatches'>;
  readonly told: ChatNotificationService;
}

const { getAccount, getBareJid, getBareJidLowerCase, getRessource, bareJidEquals, foreignAddress } =
  JidHelper;

/** Whoever is on the phone or wants no calls is there all the same. */
const transitionOf = (status: ChatStatus | undefined): PresenceTransition | undefined => {
  if (!status || status === 'Unknown') return undefined;
  if (status === 'Offline') return 'offline';
  return status === 'Away' ? 'away' : 'online';
};

/** Contacts count as absent until the server has told of each of them. */
const settlingMsecs = 10_000;
const mostUntold = 100;

/** Turns what happens in the user's chats into notifications; one window does it for all. */
export function followChats(news: ChatNews): Remover {
  const { chat, told, presences } = news;
  /** Nobody wanted to hear of them, until somebody changes them and mentions the user. */
  let untold: readonly ChatMessage[] = [];
  const tell = (message: ChatMessage) => {
    if (!tellMessage(message, news)) untold = [...untold, message].slice(-mostUntold);
  };
  const removers = [
    chat.onNewChatMessages.on(({ unread, message }) => unread && tell(message)),
    chat.onChatMessageUpdated.on((update) => {
      told.publishChatMessageUpdate(update);
      const message = untold.find(({ stableId }) => stableId === update.stableId);
      if (!message) return;
      untold = untold.filter((other) => other !== message);
      tell(applyChatMessageUpdate(message, update));
    }),
    followInvitations(news),
    ...followRoomInvitations(news),
    presences.onPersonPresenceUpdate.on(presenceFollower(news)),
  ];
  return () => {
    for (const remove of removers) remove();
  };
}

/** Answers false when the user does not want to hear of it. */
function tellMessage(message: ChatMessageData, news: ChatNews): boolean {
  const { chat, told, presences, rooms, login } = news;
  const { groupChat, sourceJid, date, chatRoomInvite } = message;
  const jid = senderJid(message);
  const person = presences.getPersonPresenceCached(jid);
  const room = groupChat ? getBareJid(sourceJid) : undefined;
  const wishes = chat.onChatRoomUserConfig.value?.get(getBareJidLowerCase(room) ?? '');
  if (room && !isWished(message, wishes, login.user.value?.userChatId)) return false;
  const foreign = bareJidEquals(jid, room) ? undefined : foreignAddress(jid, login.user.value?.userChatId);
  const name = [shownName(getRessource(sourceJid)), foreign].filter(Boolean).join(' ');
  const source: ChatNotificationSource = {
    timestamp: date,
    presenceJid: jid,
    presencePersonId: person?.personId,
    presenceDisplayName: person?.displayName,
    displayName: name || jid,
    groupChat,
    roomJid: room,
    roomName: room && rooms.getChatRoomPresenceCached(room)?.name,
  };
  if (!chatRoomInvite?.chatRoomJid) {
    told.publishChatMessage(message, source);
    return true;
  }
  const { chatRoomJid: roomJid, reason, inviteType, inviterOriginalJid, password } = chatRoomInvite;
  const declined = inviteType === 'Decline';
  const roomName = rooms.getChatRoomPresenceCached(roomJid)?.name ?? getAccount(roomJid);
  const line: NotificationText = declined
    ? { key: 'timeline.chatRoom.invite.canceled', args: roomName }
    : reason
      ? { key: 'chat.newChatRoomInvite.withReason', args: [roomName, reason] }
      : { key: 'chat.newChatRoomInvite', args: roomName };
  const invitation = { ...source, roomJid, roomName, inviterOriginalJid, roomPassword: password };
  told.publishChatRoomInvite(line, invitation, declined);
  return true;
}

/** An answered request is withdrawn wherever it was answered. */
function followInvitations({ chat, told, notifications }: ChatNews): Remover {
  let known = new Set<string>();
  return chat.incomingInvites.on((invites) => {
    for (const [key, { date, contactListItem }] of invites) {
      const { jid, personId, name } = contactListItem;
      if (known.has(key)) continue;
      told.publishChatBuddyInvitation({
        timestamp: date.getTime(),
        presenceJid: jid,
        presencePersonId: personId,
        presenceDisplayName: name || jid,
        groupChat: false,
      });
    }
    const answered = [...known].filter((key) => !invites.has(key));
    known = new Set(invites.keys());
    notifications.removeMatches(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatBuddyInvitation' &&
        answered.some((jid) => bareJidEquals(jid, chatInfo?.presenceJid)),
    );
  });
}

/** Whoever is in the room, or has declined, is asked no longer, whichever device they answered on. */
function followRoomInvitations({ chat, rooms, notifications }: ChatNews): readonly Remover[] {
  const end = (room: string | undefined) =>
    notifications.removeMatches(
      ({ notificationType, buttons, chatInfo }) =>
        notificationType === 'ChatRoomInvitation' &&
        buttons.length > 0 &&
        bareJidEquals(room, chatInfo?.roomJid),
    );
  return [
    rooms.onRoomPresenceChanged.on(({ jid, joined }) => joined && end(jid)),
    chat.onCopiedChatMessages.on(
      ({ chatRoomInvite }) => chatRoomInvite?.inviteType === 'Decline' && end(chatRoomInvite.chatRoomJid),
    ),
  ];
}

/** Only changes are told: who was there before the user came is no news. */
function presenceFollower({ told, login }: ChatNews) {
  const known = new Map<string, PresenceTransition>();
  let settled: number | undefined;
  return (persons: Parameters<Parameters<PresenceService['onPersonPresenceUpdate']['on']>[0]>[0]) => {
    const time = Date.now();
    settled ??= time + settlingMsecs;
    for (const { jid, personId, displayName, chatStatus } of persons) {
      const now = transitionOf(chatStatus);
      if (!jid || !now) continue;
      const key = getBareJidLowerCase(jid);
      const before = known.get(key);
      known.set(key, now);
      if (!before || before === now || time < settled || personId === login.user.value?.userPersonId)
        continue;
      told.publishOnlineNotification(now, {
        timestamp: time,
        presenceJid: jid,
        presencePersonId: personId,
        presenceDisplayName: displayName,
        groupChat: false,
      });
    }
  };
}
