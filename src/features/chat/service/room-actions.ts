import type { ChatErrorNotification, ChatMessage } from '#api/messages/chat-messages';
import { ChatRoomCreatedResponse, ChatRoomInfo, ChatRoomNotificationFlags } from '#api/messages/chat-rooms';
import {
  ChatJoinRoomContent,
  ChatLeaveRoomContent,
  ChatRoomPrivilegeChangeRequestContent,
  ChatSendChatRoomCreateQueryContent,
  ChatSendChatRoomDeleteQueryContent,
  ChatSendChatRoomSubjectQueryContent,
  ChatSendChatRoomUpdateQueryContent,
  ChatSendDeclineQueryContent,
  ChatSendInvitationQueryContent,
  type ChatSendQueryContent,
  ChatSendRemoveRemoteChatRoomContent,
} from '#api/messages/chat-sending';
import { ErrorMessage } from '#api/messages/envelope';
import { PresencePresenceStatus, type RoomMemberPresenceUpdate } from '#api/messages/presence';
import { EventDispatcher, type Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import type { ChatService } from '../contract/chat';
import { type JoinError, joinErrorOf } from '../shared/join-error';
import type { ChatContext } from './context';
import { sendOnce } from './messages';

const selfPresenceMsecs = 5000;

interface Join {
  readonly joined: Promise<boolean>;
  readonly succeed: (joined: boolean) => void;
  readonly fail: (error: unknown) => void;
  stopWaiting?: Remover;
}

/** Rooms that the user is about to enter; one is entered when the server shows them inside. */
export class PendingJoins {
  readonly onRefused = new EventDispatcher<{ readonly jid: string; readonly error: JoinError }>();
  private readonly joins = new Map<string, Join>();

  constructor(
    private readonly context: ChatContext,
    private readonly requestRecents: (roomJids: readonly string[]) => void,
  ) {}

  join(roomJid: string, enter: () => Promise<unknown>): Promise<boolean> {
    const jid = JidHelper.getBareJidLowerCase(roomJid);
    const pending = this.joins.get(jid);
    if (pending) return pending.joined;
    const { promise: joined, resolve: succeed, reject } = Promise.withResolvers<boolean>();
    const fail = (error: unknown) => {
      if (this.joins.get(jid) === join) this.joins.delete(jid);
      reject(error);
      this.onRefused.trigger({ jid, error: joinErrorOf(error) });
    };
    const join: Join = { joined, succeed, fail };
    this.joins.set(jid, join);
    enter().then(() => {
      this.requestRecents([roomJid]);
      if (this.joins.get(jid) !== join) return;
      const tooLate = () => fail(new Error('timeout waiting for self presence'));
      join.stopWaiting = this.context.around.clock.after(selfPresenceMsecs, tooLate);
    }, fail);
    return joined;
  }

  /** Whether the error is the answer to somebody's wish to enter. */
  receivedError({ senderJid, message, advice }: ChatErrorNotification): boolean {
    const join = this.joins.get(JidHelper.getBareJidLowerCase(senderJid));
    if (!join) return false;
    join.stopWaiting?.();
    join.fail(ErrorMessage.of({ msg: message || advice }));
    return true;
  }

  receivedMembers(members: readonly RoomMemberPresenceUpdate[]): void {
    for (const { roomChatId, originalChatId, status } of members) {
      const jid = JidHelper.getBareJidLowerCase(roomChatId);
      const join = this.joins.get(jid);
      if (!join || !status?.online || !JidHelper.bareJidEquals(originalChatId, this.context.ownJid)) continue;
      this.joins.delete(jid);
      join.stopWaiting?.();
      join.succeed(true);
    }
  }
}

type RoomActions = Pick<
  ChatService,
  | 'join'
  | 'leaveRoom'
  | 'createChatRoom'
  | 'updateChatRoom'
  | 'updateChatRoomSubject'
  | 'deleteChatRoom'
  | 'removeRemoteChatRoom'
  | 'sendInvite'
  | 'declineInvite'
  | 'changeRoomPrivilege'
>;

/** What the user does with rooms. */
export function roomActions(context: ChatContext, joins: PendingJoins): RoomActions {
  const { queue, rooms } = context;

  /** The answer may have got lost after the server had done it, and not everything can be done twice. */
  const askUntil = (
    isDone: (room: ChatRoomInfo | undefined) => boolean,
    jid: string | undefined,
    content: ChatSendQueryContent,
  ) =>
    queue.ask(async (attempt) => {
      const isOver =
        attempt > 0 && isDone((await rooms.present()).get(JidHelper.getBareJidLowerCase(jid) ?? ''));
      return isOver ? undefined : content;
    });

  const askToEnd = (jid: string, content: ChatSendQueryContent) => {
    const wasThere = !!rooms.get(jid);
    return askUntil((room) => wasThere && !room, jid, content);
  };

  /** Answers whether nothing is left to send. */
  const updateSubject = async (wanted: ChatRoomInfo): Promise<boolean> => {
    const known = rooms.get(wanted.jId);
    if (!known) throw new Error(`The room ${wanted.jId} is not known`);
    if (known.equals(wanted)) return true;
    if (!ChatRoomInfo.of({ ...known, subject: wanted.subject }).equals(wanted)) return false;
    const { subject } = wanted;
    const content = ChatSendChatRoomSubjectQueryContent.of({ chatRoomJid: wanted.jId, newSubject: subject });
    await askUntil((room) => room?.subject === subject, wanted.jId, content);
    return true;
  };

  return {
    join(chatroomJid, { presenceStatus, notificationFlags, autoJoin, password, nick } = {}) {
      const content = ChatJoinRoomContent.of({
        chatroomJid,
        autoJoin,
        password,
        nick,
        notificationFlags: ChatRoomNotificationFlags.deepCopy(notificationFlags),
        presenceStatus: PresencePresenceStatus.deepCopy(presenceStatus ?? context.ownPresence.value),
      });
      return joins.join(chatroomJid, () => queue.ask(content));
    },

    async leaveRoom(chatroomJid) {
      await askToEnd(chatroomJid, ChatLeaveRoomContent.of({ chatroomJid }));
    },

    async createChatRoom(room) {
      const chatRoomInfo = ChatRoomInfo.deepCopy(room as ChatRoomInfo);
      const before = new Set(rooms.onChatRooms.value?.keys());
      let arrived: ChatRoomInfo | undefined;
      const [created] = await queue.ask(async (attempt) => {
        if (attempt)
          arrived = [...(await rooms.present())].find(
            ([jid, { name }]) => !before.has(jid) && name === room.name,
          )?.[1];
        const content = { chatRoomJid: room.jId, chatRoomName: room.name, chatRoomInfo };
        return arrived ? undefined : ChatSendChatRoomCreateQueryContent.of(content);
      });
      if (arrived?.jId) return { chatRoomJid: arrived.jId };
      if (!(created instanceof ChatRoomCreatedResponse) || !created.chatRoomJid) {
        throw new Error('The server does not say which room it has created');
      }
      return { chatRoomJid: created.chatRoomJid };
    },

    async updateChatRoom(room) {
      const chatRoomInfo = ChatRoomInfo.deepCopy(room as ChatRoomInfo)!;
      if (await updateSubject(chatRoomInfo)) return;
      const content = { chatRoomJid: room.jId, chatRoomInfo };
      await queue.ask(ChatSendChatRoomUpdateQueryContent.of(content));
    },

    async updateChatRoomSubject(room) {
      await updateSubject(ChatRoomInfo.deepCopy(room as ChatRoomInfo)!);
    },

    async deleteChatRoom(chatRoomJid) {
      await askToEnd(chatRoomJid, ChatSendChatRoomDeleteQueryContent.of({ chatRoomJid }));
    },

    async removeRemoteChatRoom(chatRoomJid) {
      await queue.ask(ChatSendRemoveRemoteChatRoomContent.of({ chatRoomJid }));
    },

    async sendInvite(inviteReceiverJid, chatRoomJid, reason) {
      const content = { inviteReceiverJid, chatRoomJid, reason: reason?.trim() || undefined };
      const place = { receiverUri: inviteReceiverJid, groupChat: false };
      const isIt = ({ chatRoomInvite }: ChatMessage) =>
        JidHelper.bareJidEquals(chatRoomInvite?.chatRoomJid, chatRoomJid);
      await queue.ask(sendOnce(context, ChatSendInvitationQueryContent.of(content), place, isIt));
    },

    async declineInvite(chatRoomJid, originalInviteSenderJid, reason) {
      const content = { chatRoomJid, originalInviteSenderJid, reason };
      await queue.ask(ChatSendDeclineQueryContent.of(content));
    },

    async changeRoomPrivilege(chatRoomJid, affectedUserJid, { affiliation, role }) {
      const content = { chatRoomJid, affectedUserJid, targetAffiliation: affiliation, targetRole: role };
      await queue.ask(ChatRoomPrivilegeChangeRequestContent.of(content));
    },
  };
}
