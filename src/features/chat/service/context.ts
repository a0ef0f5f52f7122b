import type { ApiClientService } from '#api/contract/api-client';
import type { LoginService } from '#api/contract/login';
import type { ChatMessage } from '#api/messages/chat-messages';
import { type Content, QueryBuilder } from '#api/messages/envelope';
import { PresencePresenceStatus } from '#api/messages/presence';
import type { LocalCacheService } from '#features/people/shared/local-cache-service';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher, type IDataEvent } from '#foundation/contract/events';
import type { TranslateService } from '#foundation/contract/texts';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { RightsService } from '#ui/frame/contract/rights';
import { hasContent } from '../contract/chat-message';
import { ChatContacts } from './contact-list';
import { OwnReactions } from './own-reactions';
import { RecentMessages } from './recents';
import { ChatRooms } from './rooms';
import { ChatSendQueue } from './send-queue';
import { TypingStates } from './typing';
import { UnreadMessages } from './unread';

/** What the chat needs around it. */
export interface ChatSurroundings {
  readonly clock: Clock;
  readonly api: Pick<ApiClientService, 'simplePromiseAggregate' | 'simpleObserve' | 'permanentSubscription'>;
  readonly login: Pick<LoginService, 'user'>;
  readonly rights: Pick<RightsService, 'hasRight'>;
  readonly texts: Pick<TranslateService, 'getTranslation'>;
  readonly notifications: Pick<NotificationService, 'publishError'>;
  /** Somebody sits at the window and sees it. */
  readonly attended: IDataEvent<boolean>;
  /** What was known at the end of the last session. */
  readonly cache?: LocalCacheService;
}

/** Most answers say nothing but that it is done. */
export const isAnything = (_content: unknown): _content is Content => true;

type UnreadReports = Pick<ConstructorParameters<typeof UnreadMessages>[0], 'tellServer' | 'reportCount'>;

/** What the parts of the chat share. */
export class ChatContext {
  readonly queue: ChatSendQueue;
  readonly typing: TypingStates;
  readonly contacts: ChatContacts;
  readonly recents: RecentMessages;
  readonly unread: UnreadMessages;
  readonly reactions: OwnReactions;
  readonly rooms: ChatRooms;
  readonly onCopiedChatMessages = new EventDispatcher<ChatMessage>();
  /** As the user wants it. */
  readonly ownPresence = new DataEventDispatcher(PresencePresenceStatus.of({ online: true }));
  /** How far the local clock is ahead of the server's. */
  clockAheadMsecs = 0;

  constructor(
    readonly around: ChatSurroundings,
    reports: UnreadReports,
  ) {
    const ownJid = () => this.ownJid;
    const attended = () => !!around.attended.value;
    this.queue = new ChatSendQueue(around.clock, (content) =>
      around.api.simplePromiseAggregate(isAnything, QueryBuilder.query('/chat/send', content)),
    );
    this.typing = new TypingStates(around.clock);
    this.contacts = new ChatContacts(around.clock, ownJid, around.cache);
    this.rooms = new ChatRooms(around.cache, ({ jId }) => this.leaveRoom(jId));
    this.recents = new RecentMessages(ownJid);
    this.reactions = new OwnReactions(ownJid);
    this.unread = new UnreadMessages({ ...reports, ownJid, attended, cache: around.cache });
  }

  /** What is said in a room is for those who are in it. */
  leaveRoom(jid: string | undefined): void {
    this.recents.leave(jid);
    this.unread.leave(jid);
  }

  get ownJid(): string | undefined {
    return this.around.login.user.value?.userChatId;
  }

  get maySend(): boolean {
    return this.around.rights.hasRight('XmppSend');
  }

  /**
   * Every message that arrives, however it came, may be the last one of its conversation, and unread. Answers whether
   * any of them is.
   */
  remember(messages: readonly ChatMessage[]): boolean {
    const unread = messages.filter((message) => this.unread.markUnread(message));
    this.contacts.addPartners(
      messages
        .filter((message) => !message.groupChat && hasContent(message))
        .flatMap(({ sourceJid, targetJid }) => [sourceJid, targetJid]),
    );
    this.recents.rememberRecent(messages);
    return unread.length > 0;
  }
}
