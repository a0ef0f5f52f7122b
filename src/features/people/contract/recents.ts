import { inject, type Signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import type { IDataEvent } from '#foundation/contract/events';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { PersonPresence } from './person-presence';

/** A conversation with a person or in a room, by its last message. */
export interface RecentsEntry {
  readonly jid: string;
  readonly name: string;
  /** In milliseconds. */
  readonly timestamp: number;
  readonly personPresence?: PersonPresence;
  readonly roomPresence?: ChatRoomPresence;
  readonly msg?: ChatMessageData;
  readonly meIsSender: boolean;
  readonly room: boolean;
  readonly unread: number;
  /** The person waits for an answer to a contact request. */
  readonly pendingIncomingRequest: boolean;
}

/** The latest conversation first. */
export interface RecentChatsList {
  readonly loading: boolean;
  readonly allChats: readonly RecentsEntry[];
  readonly personChats: readonly RecentsEntry[];
  readonly roomChats: readonly RecentsEntry[];
}

export const loadingRecentChats: RecentChatsList = {
  loading: true,
  allChats: [],
  personChats: [],
  roomChats: [],
};

export abstract class RecentChatsService {
  abstract readonly onRecentChats: IDataEvent<RecentChatsList>;
}

/** For the ways that lead to the conversations. */
export function countUnreadMessages(): Signal<number> {
  return dataEventToSignal(inject(ChatService).onGlobalUnreadMessageCount, { initialValue: 0 });
}
