import type { Data } from '#api/contract/messages';
import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import type { ChatService } from '#features/chat/contract/chat';
import { isReactionNotice } from '#features/chat/contract/chat-message';
import { acceptContact } from '#features/chat/shared/accept-contact';
import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import type {
  AppNotification,
  ChatNotificationInfo,
  NotificationText,
} from '#ui/frame/contract/notification';
import type { NotificationService } from '#ui/frame/contract/notifications';
import { conversationOf } from '#ui/frame/notification';
import {
  ChatNotificationService,
  type ChatNotificationSource,
  type PresenceTransition,
} from '../contract/chat-notifications';
import { lineOfMessage } from './message-line';

/** So long it may take to hear that the user reads the message on another device. */
const CHAT_MESSAGE_NOTIFICATION_DELAY_MS = 500;
/** Of messages in a row, these are the last; whoever wants to know more opens the conversation. */
const maxInRow = 3;

export interface ChatSurroundings {
  readonly notifications: NotificationService;
  readonly chat: Pick<
    ChatService,
    'onMarkRead' | 'onDeletedChatMessage' | 'declineInvite' | 'sendSubscriptionEvent'
  >;
  readonly enterRoom: (jid: string, password?: string) => void;
  readonly markRead: (message: ChatNotificationInfo) => void;
  readonly clock: Clock;
}

/** Between the names of those who come and go together; a name may hold a comma. */
const between = ' · ';

export class ChatNotificationServiceImpl extends ChatNotificationService {
  /** Those that wait, with what calls them off. */
  private readonly waiting = new Map<ChatNotificationInfo, () => void>();
  private readonly removers: readonly Remover[];

  constructor(private readonly around: ChatSurroundings) {
    super();
    const { chat } = around;
    this.removers = [
      chat.onMarkRead.on(({ jid, date }) =>
        this.withdraw((info) => JidHelper.bareJidEquals(jid, conversationOf(info)) && info.timestamp <= date),
      ),
      chat.onDeletedChatMessage.on((deleted) =>
        this.withdraw(({ stableId }) => !!stableId && stableId === deleted.stableId),
      ),
    ];
  }

  publishChatMessage(message: Data<ChatMessage> | string, source: ChatNotificationSource): void {
    const isText = typeof message === 'string';
    const chatInfo: ChatNotificationInfo = {
      ...source,
      ...(isText ? {} : { stableId: message.stableId, senderId: message.senderId }),
      isReaction: !isText && isReactionNotice(message),
    };
    const line = isText ? { msg: message } : lineOfMessage(message);
    const cancel = this.around.clock.after(CHAT_MESSAGE_NOTIFICATION_DELAY_MS, () => {
      this.waiting.delete(chatInfo);
      this.makeRoomFor(chatInfo);
      this.around.notifications.publishNotification({
        type: 'ChatMessage',
        lines: [line],
        chatInfo,
        expiresAfterCreatedMs: 30_000,
        expiresAfterDisplayedMs: 10_000,
      });
    });
    this.waiting.set(chatInfo, cancel);
  }

  /** Later than the message itself, which may still wait. */
  publishChatMessageUpdate(update: Data<ChatMessageUpdate>): void {
    this.around.clock.after(CHAT_MESSAGE_NOTIFICATION_DELAY_MS + 50, () => {
      const shown = this.around.notifications.onChanged.value?.find(
        ({ chatInfo }) => !!chatInfo?.stableId && chatInfo.stableId === update.stableId,
      );
      if (!shown) return;
      // Reactions and the like leave the text as it is.
      if (!update.plainText) return;
      const line = lineOfMessage(update);
      // A task stays one, which only some servers repeat.
      const key = shown.message?.key;
      const message = key && line.msg ? { key, args: [line.msg], picture: line.picture } : line;
      this.around.notifications.updateNotification({ ...shown, message });
    });
  }

  publishChatRoomInvite(line: NotificationText, source: ChatNotificationSource, declined: boolean): void {
    this.around.notifications.publishNotification({
      type: 'ChatRoomInvitation',
      lines: [line],
      chatInfo: { ...source, isReaction: false },
      ...(declined
        ? { expiresAfterCreatedMs: 5000, expiresAfterDisplayedMs: 3000 }
        : {
            buttons: this.answersToRoom(source),
            expiresAfterCreatedMs: 120_000,
            expiresAfterDisplayedMs: 60_000,
          }),
    });
  }

  publishChatBuddyInvitation(source: ChatNotificationSource): void {
    this.around.notifications.publishNotification({
      type: 'ChatBuddyInvitation',
      lines: [{ key: 'chat.newChatBuddyInvite' }],
      chatInfo: { ...source, isReaction: false },
      buttons: [{ messageKey: 'timeline.chatRoom.invite.accept', run: () => this.acceptBuddy(source) }],
    });
  }

  /** Whole departments come and go at the same time, so whoever does the same is named together. */
  publishOnlineNotification(transition: PresenceTransition, source: ChatNotificationSource): void {
    const { presenceDisplayName: name = source.displayName ?? '', presenceJid } = source;
    const key = `chat.${transition}`;
    const others = this.around.notifications.onChanged.value?.find(
      ({ notificationType, subMessages }) =>
        (notificationType === 'ChatOnline' || notificationType === 'ChatOnlineGrouped') &&
        subMessages[0]?.key === key,
    );
    // What was said of this person before is no longer true.
    this.around.notifications.removeMatches(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatOnline' && JidHelper.bareJidEquals(presenceJid, chatInfo?.presenceJid),
    );
    const joins = others && !JidHelper.bareJidEquals(presenceJid, others.chatInfo?.presenceJid);
    if (joins) this.around.notifications.remove(others.id);
    this.around.notifications.publishNotification({
      type: joins ? 'ChatOnlineGrouped' : 'ChatOnline',
      lines: [{ msg: joins ? namesWith(others, name) : name }, { key }],
      ...(joins
        ? { groupedIds: [...(others.groupedIds ?? []), others.id] }
        : { chatInfo: { ...source, isReaction: false } }),
      expiresAfterCreatedMs: 30_000,
      expiresAfterDisplayedMs: 5000,
    });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    for (const cancel of this.waiting.values()) cancel();
  }

  private makeRoomFor(info: ChatNotificationInfo): void {
    const { notifications } = this.around;
    const inRow = (notifications.onChanged.value ?? []).filter(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatMessage' &&
        !!chatInfo &&
        JidHelper.bareJidEquals(conversationOf(info), conversationOf(chatInfo)),
    );
    for (const { id } of inRow.slice(0, 1 - maxInRow)) notifications.remove(id);
  }

  private answersToRoom(source: ChatNotificationSource) {
    const { roomJid, inviterOriginalJid = '', roomName, roomPassword } = source;
    const { chat, notifications, enterRoom, markRead } = this.around;
    if (!roomJid) return [];
    const decline = () =>
      chat.declineInvite(roomJid, inviterOriginalJid, '').catch((error) =>
        notifications.publishError(error, {
          key: 'timeline.chatRoom.invite.decline.failed',
          args: roomName,
        }),
      );
    const answer = (run: () => unknown) => () => {
      markRead({ ...source, isReaction: false });
      run();
    };
    return [
      {
        messageKey: 'timeline.chatRoom.invite.accept',
        run: answer(() => enterRoom(roomJid, roomPassword)),
      },
      { messageKey: 'timeline.chatRoom.invite.decline', run: answer(decline) },
    ];
  }

  private async acceptBuddy({ presenceJid, presenceDisplayName }: ChatNotificationSource): Promise<void> {
    const { chat, notifications } = this.around;
    if (!presenceJid) return;
    try {
      await acceptContact(chat, presenceJid);
    } catch (error) {
      notifications.publishError(error, { key: 'app.presence.invite.failed', args: presenceDisplayName });
    }
  }

  private withdraw(concerns: (info: ChatNotificationInfo) => boolean): void {
    for (const [info, cancel] of this.waiting) {
      if (!concerns(info)) continue;
      cancel();
      this.waiting.delete(info);
    }
    this.around.notifications.removeMatches(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatMessage' && !!chatInfo && concerns(chatInfo),
    );
  }
}

function namesWith({ message }: AppNotification, name: string): string {
  const names = message?.msg?.split(between) ?? [];
  return names.includes(name) ? names.join(between) : [...names, name].join(between);
}
