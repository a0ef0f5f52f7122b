/*
 * Keeps a lasting subscription to the chat server and spreads what arrives over the parts that
 * share one ChatContext. Incoming content runs through a table of receivers, which bring the
 * shared state up to date and then trigger the dispatchers consumers listen to. A session begins
 * with a ChatSubscribeResponse and ends when the observed stream finishes; the queue's login and
 * onSubscribed follow it. Queries made here go out through the context's queue, some of them built
 * only when their turn comes. Consumers get a plain object of dispatchers and functions, whose
 * destroy ends the subscription before it clears state.
 */
import { defer, EMPTY, finalize, type Subscription } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import {
  CarbonCopyChatMessage,
  ChatErrorNotification,
  ChatMessage,
  ChatMessageDeleted,
  ChatMessageMarkRead,
  ChatMessageMarkReadDone,
  ChatMessageUpdate,
  MissedCounters,
} from '#api/messages/chat-messages';
import {
  ChatRoomAffiliationRoleChange,
  ChatRoomConfigChange,
  ChatRoomListUpdate,
  ChatRoomRemovedFromRoom,
  ChatRoomRequestRemoteRoomsResponse,
  ChatRoomUserConfigChange,
  ChatSubscribeQueryContent,
  ChatSubscribeResponse,
} from '#api/messages/chat-rooms';
import {
  ChatRequestRecentsResponseContent,
  ChatRequestVcardQueryContent,
  ChatRoomRequestRemoteRoomsContent,
  ChatSendMarkRead,
  ChatSendMissedCounters,
  ChatSendPresenceQueryContent,
} from '#api/messages/chat-sending';
import { type Content, QueryBuilder } from '#api/messages/envelope';
import { PersonPhoneStatusList, type PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import {
  ContactList,
  PresencePresenceStatus,
  PresenceUpdate,
  PresenceUpdateList,
  type RoomMemberPresenceUpdate,
  VcardList,
} from '#api/messages/presence';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { ChatService, NewChatMessage } from '../contract/chat';
import { hasContent, isReactionNotice, removesSubject } from '../contract/chat-message';
import { contactActions } from './contact-actions';
import { ChatContext, type ChatSurroundings, isAnything } from './context';
import { messages } from './messages';
import { RecentsRequests } from './recents-requests';
import { PendingJoins, roomActions } from './room-actions';
import type { ChatQuery } from './send-queue';
import { SessionSuspension } from './session-suspension';
import { withSpecialText } from './special-text';
import { VcardRequests } from './vcard-requests';

const log = getLogger('ChatService');
/** Lists of conversations go back this far. */
const recentMsecs = 365 * 24 * 3600_000;

/** Brings the parts of the chat together and hands them what the server sends. */
export function createChat(around: ChatSurroundings): ChatService & { destroy(): void } {
  return new ChatServiceImpl(around).expose();
}

/**
 * Field initialisers run before the constructor body, so the dispatchers and the receiver table
 * already exist when the subscription made at the end of the constructor starts to deliver.
 */
class ChatServiceImpl {
  private readonly context: ChatContext;
  private readonly messages: ReturnType<typeof messages>;
  private readonly recentsRequests: RecentsRequests;
  private readonly joins: PendingJoins;
  private readonly vcards: VcardRequests;
  private readonly suspension: SessionSuspension;
  private readonly subscription: Subscription;
  private readonly stopWatching: () => void;

  /**
   * Tells whether a session is open. Presence, unread counts and the suspension look at its value
   * before they act.
   */
  private readonly onSubscribed = new DataEventDispatcher(false);
  private readonly onClear = new EventDispatcher();
  private readonly onNewChatMessages = new EventDispatcher<NewChatMessage>();
  private readonly onChatMessageUpdated = new EventDispatcher<ChatMessageUpdate>();
  private readonly onDeletedChatMessage = new EventDispatcher<ChatMessageDeleted>();
  private readonly deletedMessages = new DataEventDispatcher<ReadonlySet<string>>(new Set());
  private readonly onPresenceUpdate = new EventDispatcher<readonly PresenceUpdate[]>();
  private readonly onPhoneStatusUpdate = new EventDispatcher<PersonPhoneStatusUpdate>();
  private readonly onRoomMemberPresenceUpdate = new EventDispatcher<readonly RoomMemberPresenceUpdate[]>();
  private readonly onChatRoomRemovedFromRoom = new EventDispatcher<ChatRoomRemovedFromRoom>();
  private readonly onChatRoomConfigChange = new EventDispatcher<ChatRoomConfigChange>();
  private readonly onChatRoomAffiliationRoleChange = new EventDispatcher<ChatRoomAffiliationRoleChange>();
  /**
   * Keyed by the lower-case address without its resource, so a contact with several devices has
   * one entry, the latest update.
   */
  private readonly presences = new Map<string, PresenceUpdate>();
  private readonly phoneStatuses = new Map<number, PersonPhoneStatusUpdate>();
  private readonly currentPresence = new DataEventDispatcher<PresencePresenceStatus | undefined>();
  /**
   * Wins over the user's own status while it is set; see presenceInEffect.
   */
  private presenceOverride: PresencePresenceStatus | undefined;
  /** The number of unread messages is to be told, as soon as it is its turn. */
  private countWaits = false;

  /**
   * The context comes first because the other parts are built on it. Subscribing comes last, since
   * the first request already reads the context and an answer needs the parts in place.
   */
  constructor(private readonly around: ChatSurroundings) {
    const context = new ChatContext(around, {
      // Refers to the constant that is still being assigned, so it must not be called before the
      // ChatContext constructor has returned. The read mark carries the new total along, which
      // spares a separate count message.
      tellServer: ({ jid, stableId, date }) => {
        const missedCounters = MissedCounters.of({ missedChatCount: context.unread.total.value });
        this.sendQuietly(ChatSendMarkRead.of({ jid, stableId, date, missedCounters }));
      },
      reportCount: () => this.reportUnreadCount(),
    });
    this.context = context;
    this.messages = messages(context);
    this.recentsRequests = new RecentsRequests(context, this.messages.requestHistory);
    this.joins = new PendingJoins(context, (jids) => this.recentsRequests.requestRoomRecents(jids));
    this.vcards = new VcardRequests(
      around,
      () => this.context.contacts.onContactList.value,
      async (requestJids, knownVcardVersionsByJid) => {
        // The map of versions is copied because the query may wait in the queue while the caller's
        // map goes on changing. An empty map is left out altogether.
        const content = ChatRequestVcardQueryContent.of({
          requestJids,
          knownVcardVersionsByJid: knownVcardVersionsByJid.size
            ? new Map(knownVcardVersionsByJid)
            : undefined,
        });
        const answer = await context.queue.performQuery(content);
        // An answer may have several parts. Those that are no VcardList are dropped, and a list
        // without vcards counts as empty: two cards, some other part and an empty list give two
        // cards.
        return answer.flatMap((part) => (part instanceof VcardList ? (part.vcards ?? []) : []));
      },
    );
    this.suspension = new SessionSuspension(context.queue, () => !!this.onSubscribed.value);
    this.stopWatching = around.attended.on(() => context.unread.markSeen());
    this.subscription = this.subscribe();
  }

  /**
   * Opens the session again whenever permanentSubscription asks for one. The finalize step runs on
   * completion, error and unsubscribing alike, so the end of a session reaches updateSubscribed
   * whatever its cause.
   */
  private subscribe(): Subscription {
    const { api, login } = this.around;
    // Deferred so that the user and the wishes are read at each new attempt, not once at
    // construction. A missing user does not stop the request; a user without a userChatId does.
    const session = defer(() => {
      // Whoever only phones; with a new right, a new session begins.
      if (login.user.value && !login.user.value.userChatId) return EMPTY;
      // Has to precede the request, so that the unread part already expects the positions when the
      // first of them arrives.
      this.context.unread.awaitPositions();
      return api.simpleObserve(isAnything, QueryBuilder.subscribe('/chat/subscribe', this.wishes()));
    }).pipe(finalize(() => this.updateSubscribed(undefined)));
    return api
      .permanentSubscription(() => session)
      .pipe(
        askAgain((error) => {
          log.reason('The chat cannot be reached', error)();
          this.context.queue.refuse(error);
        }),
      )
      .subscribe(({ content }) => this.receive(content));
  }

  /**
   * Built afresh for each session, so it carries the presence of that moment. The contact list
   * version and the mark-read sequence tell the server what is already known here; a sequence of 0
   * is sent as undefined. The recent messages reach back 365 × 24 × 3,600,000 = 31,536,000,000
   * milliseconds from now.
   */
  private wishes(): ChatSubscribeQueryContent {
    return ChatSubscribeQueryContent.of({
      presence: this.presenceInEffect,
      subscribeForPresence: true,
      onlineMessages: true,
      offlineMessages: true,
      contactList: true,
      knownContactListVersion: this.context.contacts.version,
      subscribeForVcards: true,
      requestContactListVcards: true,
      subscribeForChatRooms: true,
      autojoinChatRooms: true,
      subscribeForDeletedMessages: true,
      subscribeForReactionsAddedMessages: true,
      subscribeForReactionsRemovedMessages: true,
      subscribeForChatRoomUserConfigChange: true,
      requestRecentMessagesAfterDate: this.around.clock.now() - recentMsecs,
      lastReceivedMarkReadSequence: this.context.unread.lastSequenceNumber || undefined,
    });
  }

  /** The more special class stands before its base. */
  private readonly receivers = [
    on(ChatSubscribeResponse, ({ loginId }) => this.updateSubscribed(loginId)),
    on(CarbonCopyChatMessage, (message) => this.receiveCopy(message)),
    on(ChatMessage, (message) => this.receivedNewChatMessage(message)),
    on(ChatMessageUpdate, (update) => {
      // Recents and reactions take the update in first, so that listeners who look there find the
      // new state.
      this.context.recents.update(update);
      this.context.reactions.updated(update);
      this.onChatMessageUpdated.trigger(update);
    }),
    on(ChatMessageDeleted, (deleted) => this.updateChatMessageDeleted(deleted)),
    on(ChatMessageMarkRead, (position) => this.context.unread.receivedPosition(position)),
    on(ChatMessageMarkReadDone, ({ markReadSinceDate }) => {
      this.context.unread.markReadReceived(markReadSinceDate);
      this.recentsRequests.requestUnreadMessagesIfNecessary();
    }),
    on(ChatRequestRecentsResponseContent, (recents) => this.recentsRequests.received(recents)),
    on(ContactList, (list) => this.context.contacts.updateContactList(list)),
    on(VcardList, ({ vcards }) => this.vcards.received(vcards)),
    on(PresenceUpdateList, ({ presenceUpdates, roomMemberPresenceUpdates }) => {
      // Either list may be absent. Both methods do nothing on an empty one, so no event without
      // content goes out.
      this.receivePresences(presenceUpdates ?? []);
      this.receiveMembers(roomMemberPresenceUpdates ?? []);
    }),
    on(PresenceUpdate, (update) => this.receivePresences([update])),
    on(PersonPhoneStatusList, ({ now, phoneStatusUpdates }) => {
      // Local time minus server time: 10,500 here and 10,000 there give 500, and a local clock
      // that is behind gives a negative number. It is set before the loop so that listeners to the
      // statuses can already reckon with it. Without a server time the former offset stays.
      if (now) this.context.clockAheadMsecs = this.around.clock.now() - now;
      for (const update of phoneStatusUpdates ?? []) {
        this.phoneStatuses.set(update.id, update);
        this.onPhoneStatusUpdate.trigger(update);
      }
    }),
    on(ChatRoomListUpdate, (update) => this.context.rooms.receiveList(update)),
    on(ChatRoomUserConfigChange, (change) => this.context.rooms.updateChatRoomUserConfig(change)),
    on(ChatRoomRemovedFromRoom, (removal) => {
      const { chatRoomJid, removedOriginalJid, reason } = removal;
      // Compared without the resource, because the removal may name the user with or without one.
      // A shutdown of the service does not end the membership, so the room is kept then. Listeners
      // hear of the removal in either case, after the room has been left.
      const isOwn = JidHelper.bareJidEquals(removedOriginalJid, this.context.ownJid);
      if (isOwn && reason !== 'ServiceShutdown') this.context.leaveRoom(chatRoomJid);
      this.onChatRoomRemovedFromRoom.trigger(removal);
    }),
    on(ChatRoomConfigChange, (change) => {
      // A change without a new configuration alters nothing in the rooms and is merely passed on.
      if (change.newConfig) this.context.rooms.updateChatRooms({ addedUpdated: [change.newConfig] });
      this.onChatRoomConfigChange.trigger(change);
    }),
    on(ChatRoomAffiliationRoleChange, (change) => this.onChatRoomAffiliationRoleChange.trigger(change)),
    on(ChatErrorNotification, (error) => {
      // A pending join gets the first look at the error. If it claims it, the user sees no general
      // notification as well.
      if (this.joins.receivedError(error)) return;
      const { message, advice } = error;
      // A missing message or advice is filtered out, so that no blank line remains: a message
      // alone gives just that message.
      const lines = [message, advice].filter(Boolean).join('\n');
      this.around.notifications.publishError(lines, { key: 'chat.error.server' });
    }),
  ];

  private receive(content: Content): void {
    // Only the first matching row runs, so content that fits both a class and its base goes to
    // whichever stands earlier. Content that matches no row is ignored. The cast is needed because
    // the table has given up the link between a class and its handler's parameter.
    this.receivers.find(([type]) => content instanceof type)?.[1](content as never);
  }

  /**
   * Handles both ends of a session: a login id opens it, undefined closes it. Listeners to
   * onSubscribed come late in the order because they may at once use what is prepared above.
   */
  private updateSubscribed(loginId: string | undefined): void {
    // Before whatever waits for the session asks for them.
    if (loginId && !this.onSubscribed.value) this.context.rooms.startSession();
    // Set before the return below and before the queries of the new session, which go through this
    // queue.
    this.context.queue.setLogin(loginId);
    // A change from one login id to another reaches the queue but starts nothing twice: with 'a'
    // followed by 'b', both sides are true and the method ends here. A repeated undefined ends
    // here too.
    if (!!loginId === this.onSubscribed.value) return;
    if (loginId) {
      this.recentsRequests.awaitFirst();
      this.context.reactions.startSession();
      void this.requestRemoteChatRooms();
    }
    // Without a session no presence is in effect, so the value becomes undefined until the next
    // one opens.
    this.currentPresence.triggerIfChanged(loginId ? this.presenceInEffect : undefined);
    this.onSubscribed.trigger(!!loginId);
    // Runs when a session opens and when it closes. It stands after the trigger because the
    // suspension asks for onSubscribed.value through the function it was given.
    this.suspension.startSession();
  }

  /**
   * Catches its own errors, since updateSubscribed does not wait for it and a rejection would
   * otherwise go unhandled. An empty answer leaves the first part undefined and ends in the
   * warning.
   */
  private async requestRemoteChatRooms(): Promise<void> {
    try {
      const [answer] = await this.context.queue.performQuery(new ChatRoomRequestRemoteRoomsContent());
      if (answer instanceof ChatRoomRequestRemoteRoomsResponse)
        this.context.rooms.updateRemote(answer.rooms ?? []);
      else log.w('Invalid response to requestRemoteChatrooms received')();
    } catch (error) {
      log.reason('requestRemoteChatRooms', error)();
    }
  }

  /**
   * Subject and typing come before the check for content, because a message may carry nothing
   * else. One that only says somebody is typing ends at that check, while a reaction notice
   * passes. The message is remembered before it is announced, as the event needs the unread
   * result.
   */
  private receivedNewChatMessage(received: ChatMessage): void {
    const message = withSpecialText(received, this.around.texts);
    const { sourceJid, typingIndication } = message;
    this.followSubject(message);
    // In a room everybody writes under the same address, apart from the nickname.
    this.context.typing.updateTypingIndication(sourceJid, typingIndication);
    if (!hasContent(message) && !isReactionNotice(message)) return;
    const unread = this.context.remember([message]);
    this.onNewChatMessages.trigger({ unread, message });
  }

  /**
   * Unlike a received message, a copy touches no typing indication and goes to
   * onCopiedChatMessages instead of onNewChatMessages. Without content it is dropped before its
   * subject is looked at.
   */
  private receiveCopy(message: CarbonCopyChatMessage): void {
    if (!hasContent(message)) return;
    this.followSubject(message);
    this.context.remember([message]);
    this.context.onCopiedChatMessages.trigger(message);
  }

  private followSubject(message: ChatMessage): void {
    const { groupChat, sourceJid: roomJid, subject } = message;
    // An empty subject alone means nothing, as ordinary messages have none; it counts only if
    // removesSubject says so.
    if (!groupChat || !(subject || removesSubject(message))) return;
    const oldConfig = this.context.rooms.get(roomJid);
    // Unknown rooms are left alone, and a subject that is repeated causes no change event.
    if (!oldConfig || oldConfig.subject === subject) return;
    // The old configuration must stay untouched, because the event carries both: going from 'Plan'
    // to 'Plan B', listeners can still read 'Plan' in oldConfig.
    const newConfig = Object.assign(oldConfig.deepCopy(), { subject });
    this.context.rooms.updateChatRooms({ addedUpdated: [newConfig] });
    const chatRoomJid = JidHelper.getBareJid(roomJid);
    this.onChatRoomConfigChange.trigger(ChatRoomConfigChange.of({ chatRoomJid, oldConfig, newConfig }));
  }

  /**
   * Takes the message out of recents and unread before listeners hear of the deletion. Whatever
   * the recents report as lost through it is queried again, without holding up the rest.
   */
  private updateChatMessageDeleted(deleted: ChatMessageDeleted): void {
    const lost = this.context.recents.remove(deleted);
    if (lost.length) void this.recentsRequests.performRecentQuery(lost);
    this.context.unread.remove(deleted);
    const { stableId } = deleted;
    // A new set takes the place of the old one, so a set that was handed out earlier never changes
    // under its holder. Deletions without a stableId cannot be noted here.
    if (stableId) this.deletedMessages.trigger(new Set(this.deletedMessages.value).add(stableId));
    this.onDeletedChatMessage.trigger(deleted);
  }

  private receivePresences(updates: readonly PresenceUpdate[]): void {
    // If one batch holds two updates for a contact, the map keeps the later one, while listeners
    // get the whole batch in a single event.
    for (const update of updates) this.presences.set(JidHelper.getBareJidLowerCase(update.chatId), update);
    if (updates.length) this.onPresenceUpdate.trigger(updates);
  }

  private receiveMembers(members: readonly RoomMemberPresenceUpdate[]): void {
    if (!members.length) return;
    // Listeners learn of the members before the pending joins do.
    this.onRoomMemberPresenceUpdate.trigger(members);
    this.joins.receivedMembers(members);
  }

  private get presenceInEffect(): PresencePresenceStatus | undefined {
    return this.presenceOverride ?? this.context.ownPresence.value;
  }

  /**
   * Outside a session only the stored status matters, which wishes() reads when the next one
   * begins.
   */
  private async publishPresence(): Promise<void> {
    if (!this.onSubscribed.value) return; // The next subscription carries it.
    const presenceStatus = this.presenceInEffect;
    this.currentPresence.triggerIfChanged(presenceStatus);
    // The status is read again when the query is built. If the user goes from away to busy while
    // it waits, it carries busy and no outdated status follows.
    await this.context.queue.performQuery(() =>
      ChatSendPresenceQueryContent.of({ presenceStatus: this.presenceInEffect }),
    );
  }

  /** However many messages come at once, whatever the user does next does not have to wait for them all. */
  private reportUnreadCount(): void {
    // One waiting report is enough, as it reads the total only when it is built. Five messages in
    // a row lead to one query that says 5.
    if (!this.onSubscribed.value || this.countWaits) return;
    this.countWaits = true;
    this.sendQuietly(() => {
      // Lowered before the total is read, so that a later change queues a report of its own.
      this.countWaits = false;
      const missedChatCount = this.context.unread.total.value;
      return ChatSendMissedCounters.of({ missedCounters: MissedCounters.of({ missedChatCount }) });
    });
  }

  /**
   * For queries whose outcome nobody waits for: a failure is logged and does not become an
   * unhandled rejection.
   */
  private sendQuietly(query: ChatQuery): void {
    this.context.queue.performQuery(query).catch((error) => log.reason('What is unread', error)());
  }

  /**
   * Builds the object consumers work with. Dispatchers are handed out as they are, while changing
   * values are wrapped in functions and so read at the time of the call. An entry written after
   * the spread parts would replace one of the same name from them.
   */
  expose(): ChatService & { destroy(): void } {
    const { context, vcards, recentsRequests, currentPresence } = this;
    const { unread, rooms, contacts } = context;
    const { onSubscribed, onClear, onNewChatMessages, onChatMessageUpdated, onDeletedChatMessage } = this;
    const { onPresenceUpdate, onPhoneStatusUpdate, onRoomMemberPresenceUpdate, deletedMessages } = this;
    const { onChatRoomRemovedFromRoom, onChatRoomConfigChange, onChatRoomAffiliationRoleChange } = this;
    return {
      onSubscribed,
      onClear,
      onNewChatMessages,
      onChatMessageUpdated,
      onDeletedChatMessage,
      onPresenceUpdate,
      onPhoneStatusUpdate,
      onRoomMemberPresenceUpdate,
      deletedMessages,
      onChatRoomRemovedFromRoom,
      onChatRoomConfigChange,
      onChatRoomAffiliationRoleChange,
      onCopiedChatMessages: context.onCopiedChatMessages,
      onRecentMessages: context.recents.onRecentMessages,
      onTypingIndication: context.typing.onTypingIndication,
      ...this.messages,
      ...contactActions(context),
      ...roomActions(context, this.joins),
      onJoinRefused: this.joins.onRefused,

      markRead: (message) => unread.markRead(message),
      // Brings the address to the lower-case form without a resource first; the neighbouring
      // functions pass theirs on unchanged.
      readUpTo: async (jid) => unread.readUpTo(JidHelper.getBareJidLowerCase(jid)),
      markShown: (messages) => unread.markShown(messages),
      markAnswered: (jid) => unread.markAnswered(jid),
      onMarkRead: unread.onMarkRead,
      onUnreadMessagesChange: unread.onChange,
      unreadChatMessages: (jid) => unread.observe(jid),
      getNumberOfUnreadMessages: async (jid) => unread.count(jid),
      onGlobalUnreadMessageCount: unread.total,
      onGlobalChatRoomUnreadMessageCount: unread.inRooms,
      onGlobalDirectUnreadMessageCount: unread.direct,

      onContactList: contacts.onContactList,
      incomingInvites: contacts.incomingInvites,
      // A new array for each call, so callers cannot disturb the map, though the updates in it are
      // shared.
      getPresences: async () => [...this.presences.values()],
      getPhoneStatuses: async () => [...this.phoneStatuses.values()],
      requestVcardsByJid: (jids) => vcards.request(jids),
      onVcardUpdate: vcards.onVcardUpdate,
      getVcards: async () => vcards.known,

      setOwnPresenceStatus: async (status) => {
        // Without the right to send, the status is not even stored.
        if (!context.maySend) return;
        // Copied so that later changes to the caller's object do not slip into the stored status.
        context.ownPresence.triggerIfChanged(
          PresencePresenceStatus.deepCopy(status as PresencePresenceStatus)!,
        );
        await this.publishPresence();
      },
      overrideOwnPresenceStatus: async (status) => {
        // Stored even if nothing may be sent now, unlike the user's own status; the next
        // subscription then takes it into account.
        this.presenceOverride = PresencePresenceStatus.deepCopy(status as PresencePresenceStatus);
        if (context.maySend) await this.publishPresence();
      },
      setSuspensionStatus: (status) => this.suspension.set(status),
      onOwnPresenceStatus: context.ownPresence,
      onCurrentOwnPresenceStatus: currentPresence,

      onChatRooms: rooms.onChatRooms,
      onChatRoomUserConfig: rooms.onChatRoomUserConfig,
      isChatRoom: (jid) => !!rooms.get(jid),
      requestRoomRecents: (jids) => recentsRequests.requestRoomRecents(jids),

      destroy: () => this.destroy(),
    };
  }

  /** The next user must not see anything of this one. */
  private destroy(): void {
    // Unsubscribing comes first, so that no late message fills again what is cleared below.
    // onClear comes last, so its listeners find these parts already emptied.
    this.subscription.unsubscribe();
    this.stopWatching();
    this.context.unread.clear();
    this.context.typing.clear();
    this.vcards.clear();
    this.onClear.trigger();
  }
}

type Receiver<T> = readonly [type: abstract new () => T, receive: (content: T) => void];
/**
 * Infers the handler's parameter from the class, so each row is checked where it is written. The
 * result is then typed as never, which lets rows for different classes stand in one array.
 * Abstract classes are accepted, because the class serves only for instanceof.
 */
const on = <T>(type: abstract new () => T, receive: (content: T) => void): Receiver<never> =>
  [type, receive] as never;
