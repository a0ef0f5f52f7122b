import type { Observable } from 'rxjs';
import type { Data } from '../../../api/contract/messages';
import type {
  ChatRoomInfo,
  ChatRoomNotificationFlags,
  RemovedReason,
} from '../../../api/messages/chat-rooms';
import type { RoomMemberPresenceUpdate } from '../../../api/messages/presence';
import type { IDataEvent, IEvent, ISettableDataEvent } from '../../../foundation/contract/events';
import {
  call,
  dataEvent,
  describeService,
  event,
  local,
  observable,
  settableDataEvent,
} from '../../../foundation/contract/messaging';
import type { ChatMessageData } from './chat-message';
import { getBareJidLowerCase } from './jid';

export type RoomNotificationType = 'None' | 'Mentions' | 'All';

/** A room with everything that lists and titles show of it. */
export interface ChatRoomPresence {
  readonly jid: string;
  readonly name: string;
  readonly description: string;
  readonly chatRoomInfo: Data<ChatRoomInfo>;
  /** As the user is called there; absent while they are not in the room. */
  readonly myNick?: string;
  readonly joined: boolean;
  readonly joinTimestamp?: number;
  readonly sendMessageAccess: boolean;
  readonly lastMessage?: ChatMessageData;
  readonly onlineUsersCount: number;
  readonly voiceConferenceParticipantsCount: number;
  /** Unread messages. */
  readonly numberOfNotifications: number;
  readonly notificationFlags?: Data<ChatRoomNotificationFlags>;
  readonly notificationType?: RoomNotificationType;
  readonly taskNotificationType?: RoomNotificationType;
}

/** Somebody who is in a room now. */
export interface ChatRoomOccupant {
  readonly roomJid: string;
  readonly nick: string;
  readonly originalUserJid?: string;
  readonly enterTimestamp: number;
  readonly presence: Data<RoomMemberPresenceUpdate>;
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
  readonly rooms: readonly Data<ChatRoomInfo>[];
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

export const roomDescription = describeService(RoomService, 'rooms', {
  onRoomList: dataEvent(),
  roomPresences: dataEvent(),
  getChatRoomPresenceCached: local(
    (client) => (jid) => client.roomPresences.value?.get(getBareJidLowerCase(jid)),
  ),
  getChatRoomPresence: call(),
  observeChatRoomPresence: observable(),
  roomMemberLists: dataEvent(),
  getChatRoomMemberListCached: local(
    (client) => (jid) => client.roomMemberLists.value?.get(getBareJidLowerCase(jid)),
  ),
  observeChatRoomMemberList: observable(),
  observePresenceList: observable(),
  onRoomPresenceChanged: event(),
  onRoomMemberListChanged: event(),
  hideParticipantsFor: settableDataEvent(),
  userDomain: dataEvent(),
  setGeneralRoomNotificationType: call(),
  setTaskRoomNotificationType: call(),
});
