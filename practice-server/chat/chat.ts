import { createHash } from 'node:crypto';
import type { MessageClass } from '#api/codec/message';
import {
  ChatMessage,
  ChatMessageDeleted,
  type ChatMessageMarkRead,
  ChatMessageMarkReadDone,
} from '#api/messages/chat-messages';
import {
  ChatRoomListUpdate,
  ChatRoomUserConfigChange,
  type ChatSubscribeQueryContent,
} from '#api/messages/chat-rooms';
import type { Content } from '#api/messages/envelope';
import {
  ContactList,
  ContactListItem,
  PresencePresenceStatus,
  PresenceUpdate,
  PresenceUpdateList,
} from '#api/messages/presence';
import type { Clock } from '#foundation/clock';
import type { FileStore } from '../files/store';
import { Archive } from './archive';
import { describeMember, describeRoom, type Room, Rooms } from './rooms';
import type { ChatUser } from './users';

/** A client that listens; it hears only what it has asked for. */
export interface Listener {
  readonly wishes: ChatSubscribeQueryContent;
  tell(content: Content): void;
}

/** Long enough to reload a page without colleagues noticing. */
const farewellMsecs = 5000;

/** All conversations of the company, and who takes part in them. */
export class Chat {
  readonly archive: Archive;
  readonly rooms = new Rooms();
  private readonly byLastName = new Set<string>();
  /** Where a colleague stands in somebody's contact list. */
  placeOf = (_owner: ChatUser, { department }: ChatUser): Pick<ContactListItem, 'visible' | 'groups'> => ({
    visible: true,
    groups: department ? [department] : [],
  });
  private readonly contacts = new Map<string, readonly ContactListItem[]>();
  /** Up to where everybody has read their conversations. */
  readonly readPositions = new Map<string, ChatMessageMarkRead[]>();
  /** Whose each living subscription is; what a client sends has to name one. */
  readonly logins = new Map<string, string>();
  private readonly listeners = new Map<string, Set<Listener>>();
  private readonly statuses = new Map<string, PresencePresenceStatus>();
  /** Older messages count as read. */
  private readonly readSince: number;
  /** Clients ask for what is newer than the last that they know, also after a restart. */
  private lastId: number;

  constructor(
    readonly clock: Clock,
    readonly users: Map<string, ChatUser>,
    readonly files: FileStore,
  ) {
    this.lastId = clock.now();
    this.readSince = clock.now() - 30 * 24 * 3600_000;
    this.archive = new Archive((user, jid, date) => {
      const room = this.rooms.get(jid);
      return !!room?.members.has(user) && date >= (room.guests.get(user) ?? 0);
    });
  }

  newId(): number {
    return ++this.lastId;
  }

  /** Tells a client everything that it has to know first. */
  subscribe(user: ChatUser, listener: Listener): () => void {
    const { jid } = user;
    const { wishes, tell } = listener;
    if (wishes.presence?.online) this.setStatus(user, wishes.presence);

    if (wishes.contactList && wishes.knownContactListVersion !== this.contactListVersion(jid)) {
      tell(this.changeOfContacts(jid, { added: [...this.contactsOf(jid)], full: true }));
    }
    if (wishes.subscribeForChatRooms) {
      const rooms = this.rooms.seenBy(jid);
      tell(ChatRoomListUpdate.of({ addedUpdated: rooms.map((room) => describeRoom(room, jid)) }));
      for (const room of rooms) {
        const wish = room.wishes.get(jid);
        if (wish && wishes.subscribeForChatRoomUserConfigChange) tell(wish);
      }
    }
    if (wishes.subscribeForPresence) tell(this.describePresence(jid));
    const { requestRecentMessagesAfterDate: after } = wishes;
    if (after !== undefined) tell(this.archive.readRecents(jid, { afterDate: new Date(after) }));
    const received = wishes.lastReceivedMarkReadSequence ?? 0;
    for (const position of this.readPositions.get(jid) ?? []) {
      if (position.sequenceNumber > received) tell(position);
    }
    tell(ChatMessageMarkReadDone.of({ markReadSinceDate: this.readSince }));

    const own = this.listeners.get(jid) ?? new Set();
    this.listeners.set(jid, own.add(listener));

    return () => {
      own.delete(listener);
      this.clock.after(farewellMsecs, () => {
        if (!own.size) this.setStatus(user, PresencePresenceStatus.of({ online: false }));
      });
    };
  }

  tell(user: string, ...contents: readonly Content[]): void {
    for (const { wishes, tell } of this.listeners.get(user) ?? []) {
      for (const content of contents) if (isWanted(content, wishes)) tell(content);
    }
  }

  statusOf(user: string): PresencePresenceStatus {
    return this.statuses.get(user) ?? PresencePresenceStatus.of({ online: true });
  }

  setStatus(user: ChatUser, status: PresencePresenceStatus): void {
    const { jid: chatId, personId } = user;
    this.statuses.set(chatId, status);
    for (const other of this.listeners.keys()) {
      const name = this.nameFor(other, user);
      const presenceUpdates = [PresenceUpdate.of({ chatId, personId, name, status })];
      const common = this.rooms.of(chatId).filter(({ members }) => members.has(other));
      const roomMemberPresenceUpdates = common.map((room) => describeMember(room, user, status));
      this.tell(other, PresenceUpdateList.of({ presenceUpdates, roomMemberPresenceUpdates }));
    }
  }

  membersOf(room: Room): ChatUser[] {
    return [...room.members].flatMap((jid) => this.users.get(jid) ?? []);
  }

  /** Somebody is new, or has another name: whoever has a list of colleagues sees it. */
  enter(user: ChatUser): void {
    const isNew = !this.users.has(user.jid);
    this.users.set(user.jid, user);
    for (const [owner, items] of this.contacts) {
      if (isNew && owner !== user.jid) this.changeContacts(owner, [...items, this.contactOf(owner, user)]);
      else this.nameContacts(owner);
    }
    this.setStatus(user, this.statusOf(user.jid));
  }

  /** Whether somebody wants lists by last names. */
  sortByLastName(owner: string, wanted: boolean): void {
    if (this.byLastName.has(owner) === wanted) return;
    if (wanted) this.byLastName.add(owner);
    else this.byLastName.delete(owner);
    this.nameContacts(owner);
    this.tell(owner, this.describePresence(owner));
  }

  private nameContacts(owner: string): void {
    const rename = (item: ContactListItem) => {
      const user = this.users.get(item.jid ?? '');
      return user ? ContactListItem.of({ ...item, name: this.nameFor(owner, user) }) : item;
    };
    this.changeContacts(owner, this.contactsOf(owner).map(rename));
  }

  private nameFor(viewer: string, { name, sortName }: ChatUser): string {
    return this.byLastName.has(viewer) ? sortName : name;
  }

  private contactOf(owner: string, user: ChatUser): ContactListItem {
    const { jid, personId } = user;
    const place = this.placeOf(this.users.get(owner) ?? user, user);
    return ContactListItem.of({ jid, personId, name: this.nameFor(owner, user), ...place });
  }

  /** These people want another list, or to be found by others. */
  arrangeContacts(personIds: ReadonlySet<number>): void {
    for (const [owner, items] of this.contacts) {
      const own = this.users.get(owner);
      const arrange = (item: ContactListItem) => {
        const user = this.users.get(item.jid ?? '');
        if (!own || !user) return item;
        const place = this.placeOf(own, user);
        if (personIds.has(own.personId)) return ContactListItem.of({ ...item, ...place });
        return personIds.has(user.personId) ? ContactListItem.of({ ...item, visible: place.visible }) : item;
      };
      this.changeContacts(owner, items.map(arrange));
    }
  }

  /** Everybody begins with all colleagues. */
  contactsOf(owner: string): readonly ContactListItem[] {
    const items = this.contacts.get(owner) ?? this.colleaguesOf(owner);
    this.contacts.set(owner, items);
    return items;
  }

  /** Changes the list of one user and tells their clients the difference. */
  changeContacts(owner: string, items: readonly ContactListItem[]): void {
    const before = this.contactsOf(owner);
    const find = (list: readonly ContactListItem[], { jid }: ContactListItem) =>
      list.find((item) => item.jid === jid);
    this.contacts.set(owner, [...items]);
    const change = {
      added: items.filter((item) => !find(before, item)),
      removed: before.filter((item) => !find(items, item)),
      changed: items.filter((item) => find(before, item) && !item.equals(find(before, item))),
    };
    this.tell(owner, this.changeOfContacts(owner, change));
  }

  private changeOfContacts(owner: string, change: Partial<ContactList>): ContactList {
    return ContactList.of({ ...change, version: this.contactListVersion(owner) });
  }

  /** The same for the same list, so that clients can keep theirs over a restart. */
  private contactListVersion(owner: string): string {
    const items = this.contactsOf(owner).map(({ jid, name, groups }) => [jid, name, groups]);
    return createHash('sha1').update(JSON.stringify(items)).digest('hex');
  }

  private colleaguesOf(owner: string): ContactListItem[] {
    const colleagues = [...this.users.values()].filter(({ jid }) => jid !== owner);
    return colleagues.map((user) => this.contactOf(owner, user));
  }

  private describePresence(viewer: string): PresenceUpdateList {
    const presenceUpdates = [...this.users.values()].map((user) => {
      const { jid: chatId, personId } = user;
      const name = this.nameFor(viewer, user);
      return PresenceUpdate.of({ chatId, personId, name, status: this.statusOf(chatId) });
    });
    const roomMemberPresenceUpdates = this.rooms
      .of(viewer)
      .flatMap((room) =>
        this.membersOf(room).map((member) => describeMember(room, member, this.statusOf(member.jid))),
      );
    return PresenceUpdateList.of({ presenceUpdates, roomMemberPresenceUpdates });
  }
}

type Flag = Extract<
  keyof ChatSubscribeQueryContent,
  'contactList' | 'onlineMessages' | `subscribeFor${string}`
>;

/** Which flag of a subscription brings what; everything else always comes. */
const flags: readonly (readonly [type: MessageClass, flag: Flag])[] = [
  [ContactList, 'contactList'],
  [PresenceUpdateList, 'subscribeForPresence'],
  [ChatMessage, 'onlineMessages'],
  [ChatMessageDeleted, 'subscribeForDeletedMessages'],
  [ChatRoomListUpdate, 'subscribeForChatRooms'],
  [ChatRoomUserConfigChange, 'subscribeForChatRoomUserConfigChange'],
];

function isWanted(content: Content, wishes: ChatSubscribeQueryContent): boolean {
  const messageType = content instanceof ChatMessage ? content.messageType : undefined;
  if (messageType === 'ReactionsAdded' && !wishes.subscribeForReactionsAddedMessages) return false;
  if (messageType === 'ReactionsRemoved' && !wishes.subscribeForReactionsRemovedMessages) return false;
  return !flags.some(([type, flag]) => content instanceof type && !wishes[flag]);
}
