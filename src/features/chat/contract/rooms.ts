import type { Observable } from 'rxjs';
import type { ChatMessage } from '#api/messages/chat-messages';
import { ChatRoomInfo, ChatRoomNotificationFlags, type RemovedReason } from '#api/messages/chat-rooms';
import { RoomMemberPresenceUpdate } from '#api/messages/presence';
import type { IDataEvent, IEvent, ISettableDataEvent } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import {
  call,
  dataEvent,
  describeService,
  event,
  local,
  observable,
  settableDataEvent,
} from '#foundation/contract/messaging';
import { copyChatMessage } from './chat-message';
import { copyOf, listOf, mapOf, optional } from './copies';

export type RoomNotificationType = 'None' | 'Mentions' | 'All';

/** A room with everything that lists and titles show of it. */
export interface ChatRoomPresence {
  readonly jid: string;
  readonly name: string;
  readonly description: string;
  readonly chatRoomInfo: ChatRoomInfo;
  /** As the user is called there; absent while they are not in the room. */
  readonly myNick?: string;
  readonly joined: boolean;
  readonly joinTimestamp?: number;
  readonly sendMessageAccess: boolean;
  readonly lastMessage?: ChatMessage;
  readonly onlineUsersCount: number;
  readonly voiceConferenceParticipantsCount: number;
  /** Unread messages. */
  readonly numberOfNotifications: number;
  readonly notificationFlags?: ChatRoomNotificationFlags;
  readonly notificationType?: RoomNotificationType;
  readonly taskNotificationType?: RoomNotificationType;
}

/** Somebody who is in a room now. */
export interface ChatRoomOccupant {
  readonly roomJid: string;
  readonly nick: string;
  readonly originalUserJid?: string;
  readonly enterTimestamp: number;
  readonly presence: RoomMemberPresenceUpdate;
}

/** Somebody who was in a room. */
export interface ChatRoomParticipant {
  readonly roomJid: string;
  readonly nick: string;
  readonly originalUserJid?: string;
  readonly enterTimestamp: number;
  readonly leaveTimestamp: number;
  readonly removedByJid?: string;
  readonly removedByOriginalJid?: string;
  readonly reason?: RemovedReason;
  readonly reasonMsg?: string;
}

export interface RoomMemberList {
  readonly roomJid: string;
  readonly myNick?: string;
  readonly myPresence?: ChatRoomOccupant;
  readonly onlineUsersCount: number;
  readonly voiceConferenceParticipantsCount: number;
  readonly joinedUserPresences: readonly ChatRoomOccupant[];
  readonly removedUsers: readonly ChatRoomParticipant[];
}

export interface RoomGroup {
  readonly name: string;
}

export interface RoomList {
  readonly rooms: readonly ChatRoomInfo[];
  readonly groups: readonly RoomGroup[];
}

export interface RoomSearchResult {
  readonly presences: readonly ChatRoomPresence[];
  /** Those that hold at least one of the rooms. */
  readonly groups: readonly RoomGroup[];
  readonly haveMore: boolean;
}

/** The chat rooms as views show them. Time-outs are in milliseconds; 0 waits for ever. */
export abstract class RoomService {
  abstract readonly onRoomList: IDataEvent<RoomList>;
  /** All rooms by lower-case address. */
  abstract readonly roomPresences: IDataEvent<ReadonlyMap<string, ChatRoomPresence>>;
  abstract getChatRoomPresenceCached(jid: string): ChatRoomPresence | undefined;
  abstract getChatRoomPresence(timeoutMsecs: number, jid: string): Promise<ChatRoomPresence | undefined>;
  abstract observeChatRoomPresence(timeoutMsecs: number, jid: string): Observable<ChatRoomPresence>;
  abstract readonly roomMemberLists: IDataEvent<ReadonlyMap<string, RoomMemberList>>;
  abstract getChatRoomMemberListCached(jid: string): RoomMemberList | undefined;
  abstract observeChatRoomMemberList(timeoutMsecs: number, jid: string): Observable<RoomMemberList>;
  abstract observePresenceList(
    timeoutMsecs: number,
    searchTerm: string,
    maxResults?: number,
  ): Observable<RoomSearchResult>;

  abstract readonly onRoomPresenceChanged: IEvent<ChatRoomPresence>;
  abstract readonly onRoomMemberListChanged: IEvent<RoomMemberList>;

  /** Rooms beside whose timeline the participants are not listed. */
  abstract readonly hideParticipantsFor: ISettableDataEvent<ReadonlySet<string>>;
  /** The domain of the user's chat address. */
  abstract readonly userDomain: IDataEvent<string>;

  abstract setGeneralRoomNotificationType(jid: string, type: RoomNotificationType): Promise<void>;
  abstract setTaskRoomNotificationType(jid: string, type: RoomNotificationType): Promise<void>;
}

const copyPresence = (room: ChatRoomPresence): ChatRoomPresence => ({
  ...room,
  chatRoomInfo: copyOf(ChatRoomInfo)(room.chatRoomInfo),
  lastMessage: optional(copyChatMessage)(room.lastMessage),
  notificationFlags: optional(copyOf(ChatRoomNotificationFlags))(room.notificationFlags),
});

const copyOccupant = (occupant: ChatRoomOccupant): ChatRoomOccupant => ({
  ...occupant,
  presence: copyOf(RoomMemberPresenceUpdate)(occupant.presence),
});

const copyMembers = (members: RoomMemberList): RoomMemberList => ({
  ...members,
  myPresence: optional(copyOccupant)(members.myPresence),
  joinedUserPresences: members.joinedUserPresences.map(copyOccupant),
});

export const roomDescription = describeService(RoomService, 'rooms', {
  onRoomList: dataEvent({
    result: ({ rooms, groups }) => ({ rooms: listOf(copyOf(ChatRoomInfo))(rooms), groups }),
  }),
  roomPresences: dataEvent({ result: mapOf(copyPresence) }),
  getChatRoomPresenceCached: local(
    (client) => (jid) => client.roomPresences.value?.get(JidHelper.getBareJidLowerCase(jid)),
  ),
  getChatRoomPresence: call({ result: optional(copyPresence) }),
  observeChatRoomPresence: observable({ result: copyPresence }),
  roomMemberLists: dataEvent({ result: mapOf(copyMembers) }),
  getChatRoomMemberListCached: local(
    (client) => (jid) => client.roomMemberLists.value?.get(JidHelper.getBareJidLowerCase(jid)),
  ),
  observeChatRoomMemberList: observable({ result: copyMembers }),
  observePresenceList: observable({
    result: ({ presences, ...more }) => ({ presences: presences.map(copyPresence), ...more }),
  }),
  onRoomPresenceChanged: event({ result: copyPresence }),
  onRoomMemberListChanged: event({ result: copyMembers }),
  hideParticipantsFor: settableDataEvent(),
  userDomain: dataEvent(),
  setGeneralRoomNotificationType: call(),
  setTaskRoomNotificationType: call(),
});
