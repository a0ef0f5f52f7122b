import type { LoginService } from '#api/contract/login';
import type { ChatMessage } from '#api/messages/chat-messages';
import type { TimelineQuickFilter } from '#features/timeline/contract/filter';
import {
  ChatTimelineEntryService,
  type EntryBundle,
  type TimelineEntrySubscription,
  type TimelineReceiver,
} from '#features/timeline/contract/sources';
import { EventDispatcher, type Remover } from '#foundation/contract/events';
import { createSearchMatchers } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { ChatService } from '../contract/chat';
import { applyChatMessageUpdate, belongsTo, senderJid } from '../contract/chat-message';
import { type ChatOutbox, type WaitingMessage, waitingToMessage } from '../contract/outbox';
import type { RoomMemberList, RoomService } from '../contract/rooms';
import { quoteOf } from '../shared/message-parts';
import { withReactions } from '../shared/reactions';
import type { Reader } from './link-previews';
import { chatMessageToTimelineEntries } from './message-entries';
import { comingAndGoing, getIncomingInviteTimelineEntry } from './room-entries';
import { conditionsOf, StoredMessageHistory } from './stored-history';

const log = getLogger('ChatTimelineSource');

interface Surroundings {
  readonly chat: ChatService;
  readonly outbox: ChatOutbox;
  readonly rooms: RoomService;
  readonly login: Pick<LoginService, 'baseUrl' | 'user'>;
  readonly features: Pick<AccessCheckerService, 'isEnabled'>;
}

/** Whoever writes hundreds of messages at once must not keep a call from ringing. */
const burstMsecs = 200;

const showsChat = (filter: TimelineQuickFilter) =>
  filter.documents || filter.chatMessages || filter.tasks || filter.tasksOpen;

/** The messages of people and rooms, for every timeline that shows them. */
export class ChatTimelineEntryServiceImpl extends ChatTimelineEntryService {
  readonly serviceId = 'chat';

  constructor(private readonly around: Surroundings) {
    super();
  }

  relevantFor(filter: TimelineQuickFilter): boolean {
    return showsChat(filter) && (filter.own || !!filter.jid);
  }

  subscribe(timeline: TimelineReceiver): TimelineEntrySubscription | undefined {
    const { userChatId } = this.around.login.user.value ?? {};
    return userChatId
      ? new ChatTimelineEntrySubscription(this.serviceId, timeline, this.around, userChatId)
      : undefined;
  }
}

/** One timeline's messages: what the server has stored, what arrives while it is open, and what is still on its way. */
class ChatTimelineEntrySubscription implements TimelineEntrySubscription {
  private readonly history: StoredMessageHistory;
  private readonly removers: readonly Remover[];
  private readonly compact: boolean;
  /** Views recognise an entry that is still the same. */
  private readonly bundles = new WeakMap<ChatMessage, EntryBundle>();
  private readonly news = new EventDispatcher();
  private readonly corrected = new WeakMap<ChatMessage, ChatMessage>();
  private online: readonly ChatMessage[] = [];
  private hasNews = false;
  private members: RoomMemberList | undefined;
  private destroyed = false;

  private get reader(): Reader {
    return { ownJid: this.ownJid, baseUrl: this.around.login.baseUrl };
  }

  constructor(
    private readonly serviceId: string,
    private readonly timeline: TimelineReceiver,
    private readonly around: Surroundings,
    private readonly ownJid: string,
  ) {
    const { chat, outbox, rooms, features } = around;
    this.compact = features.isEnabled({ name: 'compactTimeline' });
    this.history = new StoredMessageHistory(
      (request) => chat.requestHistory(request),
      () => this.sendStatus(),
      (error) => log.reason('The history of a conversation', error)(),
    );
    const report = () => this.sendStatus();
    this.members = this.presentMembers;
    let subscribed = chat.onSubscribed.value;
    this.removers = [
      chat.onNewChatMessages.on(({ message }) => this.add(message) && this.news.trigger()),
      this.news.rateLimited(burstMsecs, report),
      chat.onCopiedChatMessages.on((message) => this.add(message) && report()),
      chat.onChatMessageUpdated.on((update) => {
        this.online = this.online.map((message) => applyChatMessageUpdate(message, update));
        this.history.update(update);
        this.sendStatus();
      }),
      chat.onDeletedChatMessage.on(({ stableId }) => {
        this.online = this.online.filter((message) => message.stableId !== stableId);
        this.history.remove(stableId);
        this.sendStatus();
      }),
      chat.onSubscribed.on((now) => {
        if (now && !subscribed) this.reload();
        subscribed = now;
      }),
      chat.incomingInvites.on(report),
      rooms.roomMemberLists.on(() => this.followRoom()),
      outbox.waiting.on(report),
    ];
  }

  get capacityLimitReached(): boolean {
    return this.history.capacityLimitReached;
  }

  isEnabled(filter: TimelineQuickFilter): boolean {
    return !this.destroyed && showsChat(filter);
  }

  request(filter: TimelineQuickFilter): void {
    if (this.isEnabled(filter) && this.isInside)
      this.history.request(conditionsOf(filter), filter.historyCount);
    // Whoever looks for an older message goes on as soon as nothing is loading.
    this.tellStatus();
  }

  /** What is said in a room is told only to those who are in it. */
  private get isInside(): boolean {
    return !this.conversation.groupChat || !!this.presentMembers?.myNick;
  }

  private get presentMembers(): RoomMemberList | undefined {
    const { groupChat, jid = '' } = this.conversation;
    return groupChat ? this.around.rooms.getChatRoomMemberListCached(jid) : undefined;
  }

  /** Whoever comes in, or back, has missed what was said without them. */
  private followRoom(): void {
    const { members: before, presentMembers: now } = this;
    if (before === now) return;
    this.members = now;
    if (now?.myNick && !before?.myNick) {
      this.reload();
      this.request(this.timeline.filter);
    } else this.sendStatus();
  }

  onDestroy(): void {
    this.destroyed = true;
    for (const remove of this.removers) remove();
  }

  private reload(): void {
    if (!this.isInside) return;
    const shown = this.messages();
    this.online = [];
    void this.history.reload(shown);
  }

  /** Answers whether it belongs here. */
  private add(message: ChatMessage): boolean {
    const { groupChat, jid = '' } = this.conversation;
    if (!belongsTo(groupChat, jid)(message)) return false;
    this.online = [...this.online.filter(({ stableId }) => stableId !== message.stableId), message];
    return true;
  }

  /** Whatever happens at once is reported once. */
  private sendStatus(): void {
    if (this.hasNews) return;
    this.hasNews = true;
    queueMicrotask(() => this.hasNews && this.tellStatus());
  }

  private tellStatus(): void {
    this.hasNews = false;
    if (this.destroyed) return;
    const { history, timeline } = this;
    timeline.data(this.serviceId, {
      loading: history.loading,
      haveMore: history.haveMore,
      waitingForFirstServerResponse: !history.answered,
      failed: history.failed,
      bundles: this.isEnabled(timeline.filter) ? this.produceTimelineEntries(timeline.filter) : [],
    });
  }

  private produceTimelineEntries(filter: TimelineQuickFilter): EntryBundle[] {
    const { groupChat, jid } = this.conversation;
    if (!jid) return [];
    const { chat, rooms, outbox } = this.around;
    const unsent = outbox.waiting.value ?? [];
    const said = this.messages();
    const byId = new Map(said.map((message) => [message.stableId, message]));
    const present = withEdits(said, unsent).map((message) => withReactions(message, unsent, this.ownJid));
    const messages = present.map((message) => this.withTrueQuote(message, byId.get(message.replyToStableId)));
    const arrived = new Set(messages.map(({ senderId }) => senderId));
    // Whatever is still to be sent comes after all that has been.
    const latest = Math.max(0, ...messages.map(({ date }) => date));
    const shown = new Set(messages.map(({ stableId }) => stableId));
    // A failed edit stands at its message, if that is here.
    const isAlone = ({ state, message: { updateFor, reaction } }: WaitingMessage) =>
      !reaction && (!updateFor || (state === 'Failed' && !shown.has(updateFor.stableId)));
    const alone = unsent
      .filter((one) => !arrived.has(one.id) && isAlone(one))
      .map((one) => (one.state === 'Waiting' && one.createdAt < latest ? { ...one, createdAt: latest } : one))
      .map((message) => waitingToMessage(message, this.ownJid));
    const waiting = withEdits(alone, unsent).filter(belongsTo(groupChat, jid)).filter(this.isFound);
    const answers = messages.filter(
      (message) =>
        message.chatRoomInvite?.inviteType === 'Decline' &&
        JidHelper.bareJidEquals(senderJid(message), this.ownJid),
    );
    const entries = [
      ...messages.map((message) =>
        isDeclined(message, answers)
          ? chatMessageToTimelineEntries(this.reader, message, this.compact, true)
          : this.bundleOf(message),
      ),
      ...waiting.map((message) => chatMessageToTimelineEntries(this.reader, message, this.compact)),
    ].filter(({ length }) => length > 0);
    // Whoever searches looks for what was said.
    if (filter.searchTerm?.trim()) return entries;
    const moves = groupChat && filter.showJoinLeaveMessages;
    const room = moves ? rooms.getChatRoomPresenceCached(jid) : undefined;
    const invites = [...(chat.incomingInvites.value ?? [])]
      .filter(([sender]) => filter.own || JidHelper.bareJidEquals(sender, jid))
      .map(([sender, invite]) => getIncomingInviteTimelineEntry(sender, invite));
    return [
      ...entries,
      ...comingAndGoing(room, rooms.getChatRoomMemberListCached(jid)),
      ...(groupChat ? [] : invites),
    ];
  }

  /** What has just come, or is still to go, was not searched by the server. */
  private get isFound(): (message: ChatMessage) => boolean {
    const matchers = createSearchMatchers(this.timeline.filter.searchTerm ?? '');
    return ({ text = '' }) => matchers.some((matches) => matches([text]));
  }

  private get conversation() {
    const { groupChat, jid, own } = this.timeline.filter;
    return own ? { groupChat: false, jid: this.ownJid } : { groupChat, jid };
  }

  /** Each message once; the one that has just come knows more. */
  private messages(): readonly ChatMessage[] {
    const { groupChat, jid = '' } = this.conversation;
    const { messages } = this.history;
    const oldest = messages.length ? Math.min(...messages.map(({ date }) => date)) : 0;
    const deleted = this.around.chat.deletedMessages.value;
    const taken = new Map<string, ChatMessage>();
    const candidates = [
      ...this.online.filter(belongsTo(groupChat, jid, oldest)).filter(this.isFound),
      ...messages.filter(belongsTo(groupChat, jid)),
    ];
    for (const message of candidates) {
      const { stableId } = message;
      if (stableId && !taken.has(stableId) && !deleted?.has(stableId)) taken.set(stableId, message);
    }
    return [...taken.values()];
  }

  /**
   * Whoever answers could put words into somebody's mouth: name and text count only as far as the quoted message has them.
   * One that was changed can't tell any more, so that the answer keeps what it quotes, and names nobody.
   */
  private withTrueQuote(message: ChatMessage, quoted: ChatMessage | undefined): ChatMessage {
    const { replyToText } = message;
    if (!replyToText) return message;
    const isTrue = [quoted?.text, quoted && quoteOf(quoted)].some((text) => holds(text, replyToText));
    const vouching = isTrue || !quoted?.lastEdit ? quoted : undefined;
    const replyToJid = vouching && senderJid(vouching);
    const quote = { replyToJid, replyToText: isTrue || !vouching ? replyToText : quoteOf(vouching) };
    const isSame = (one: ChatMessage | undefined) =>
      !!one && one.replyToText === quote.replyToText && JidHelper.bareJidEquals(one.replyToJid, replyToJid);
    if (isSame(message)) return message;
    const known = this.corrected.get(message);
    const corrected = isSame(known) ? known! : Object.assign(message.deepCopy(), quote);
    this.corrected.set(message, corrected);
    return corrected;
  }

  private bundleOf(message: ChatMessage): EntryBundle {
    const known = this.bundles.get(message);
    if (known) return known;
    const bundle = chatMessageToTimelineEntries(this.reader, message, this.compact);
    this.bundles.set(message, bundle);
    return bundle;
  }
}

/** However its lines were broken when somebody selected it. */
const holds = (text = '', part: string) => {
  const [whole, wanted] = [text, part].map((one) => one.replace(/\s+/g, ' ').trim());
  return !!wanted && whole!.includes(wanted);
};

/** On whichever device; a later invitation is a new one. */
const isDeclined = ({ chatRoomInvite: invite, date }: ChatMessage, answers: readonly ChatMessage[]) =>
  !!invite &&
  answers.some(
    (answer) =>
      answer.date >= date && JidHelper.bareJidEquals(answer.chatRoomInvite?.chatRoomJid, invite.chatRoomJid),
  );

/** What the user has made of a message, even before the server knows it. */
function withEdits(
  messages: readonly ChatMessage[],
  unsent: readonly WaitingMessage[],
): readonly ChatMessage[] {
  const edits = new Map(unsent.map(({ message }) => [message.updateFor?.stableId, message.text]));
  edits.delete(undefined);
  if (!edits.size) return messages;
  return messages.map((message) => {
    const text = edits.get(message.stableId) ?? edits.get(message.senderId);
    return text ? Object.assign(message.deepCopy(), { text }) : message;
  });
}
