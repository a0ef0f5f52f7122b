/*
 * Connects the chat to the paths that clients ask. A client subscribes first and receives a
 * loginId, which it has to name with whatever it sends; act then chooses the action by the class
 * of the content. Upload slots stand apart, as they need a login but neither a chat user nor a
 * loginId. What a subscription sets up is registered with exchange.onEnd, so that it ends together
 * with the exchange.
 */
import { randomUUID } from 'node:crypto';
import type { MessageClass } from '#api/codec/message';
import {
  ChatRoomRequestRemoteRoomsResponse,
  ChatSubscribeQueryContent,
  ChatSubscribeResponse,
  ChatUploadSlotDeleteRequest,
  ChatUploadSlotRequest,
  ChatUploadSlotResponse,
} from '#api/messages/chat-rooms';
import * as sending from '#api/messages/chat-sending';
import type { EntityId } from '#api/messages/envelope';
import { PersonPhoneStatusList, type PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { PresencePresenceStatus } from '#api/messages/presence';
import type { User } from '#api/messages/users';
import type { EntityChange } from '../entities/store';
import { downloadUrl } from '../files/store';
import { type Answer, type Exchange, type Handler, Refusal, requireLogin } from '../queries/exchange';
import { gather } from '../queries/gather';
import type { Server } from '../server';
import { describeCards } from './cards';
import type { Chat } from './chat';
import { roomOfCall } from './conference-room';
import { changeSubscription, updateContact } from './contacts';
import { markRead, remove, send } from './messages';
import { createVote, updateVote } from './polls';
import * as rooms from './room-actions';
import { bareJid, type ChatUser } from './users';

export function chatPaths(server: Server): [string, Handler][] {
  return [
    ['/chat/subscribe', subscribe(server)],
    ['/chat/send', act(server)],
    ['/chat/uploadSlot', openSlot(server)],
    ['/chat/uploadSlot/delete', closeSlot(server)],
  ];
}

/**
 * Leads from the login over its account to the chat user. It throws when the account has none, so
 * callers can rely on getting a user.
 */
function userOf({ chat }: Server, { asker }: Exchange): ChatUser {
  const user = chat.users.get(requireLogin(asker).account.user.userChatId ?? '');
  if (!user) throw new Refusal('ACCESS_DENIED', 'This user has no chat.');
  return user;
}

const subscribe =
  (server: Server): Handler =>
  (content, exchange) => {
    const user = userOf(server, exchange);
    if (!(content instanceof ChatSubscribeQueryContent)) return undefined; // adds to what was asked before
    const { jid: bareJid, personId } = user;
    const loginId = randomUUID();
    // Goes out before anything below is set up, so the client knows its loginId before the first
    // news arrives.
    exchange.answer(ChatSubscribeResponse.of({ loginId, bareJid, personId, todoSupported: true }));
    if (exchange.subscribe) {
      const { logins } = server.chat;
      // This entry is what makes a loginId valid for act, and it lasts only as long as the
      // subscription.
      logins.set(loginId, bareJid);
      exchange.onEnd(() => logins.delete(loginId));
      const tell = (news: Parameters<typeof exchange.answer>[0]) => exchange.answer(news);
      if (content.subscribeForPresence) exchange.onEnd(tellPhones(server, tell));
      exchange.onEnd(server.chat.subscribe(user, { wishes: content, tell }));
    }
    if (content.requestContactListVcards) {
      const users = [...server.chat.users.values()];
      exchange.answer(describeCards(users, server.company, pagesOf(server), user));
      const follow = ({ kind, id }: EntityChange) => {
        // A contact is changed under the id of the person itself, while a user has to be looked up
        // to learn whose it is.
        const owner = kind === 'User' ? (server.company.get(kind, id) as User | undefined)?.personId : id;
        // For changes of any other kind the list stays empty, and nothing is sent.
        const changed = users.filter(({ personId }) => /^(Contact|User)$/.test(kind) && personId === owner);
        if (changed.length) exchange.answer(describeCards(changed, server.company, pagesOf(server), user));
      };
      if (exchange.subscribe) exchange.onEnd(server.company.onChange.on(follow));
    }
    return undefined;
  };

/** Contacts are people who phone as well. */
function tellPhones({ company, clock }: Server, tell: (news: PersonPhoneStatusList) => void): () => void {
  const kind = 'PersonPhoneStatus';
  const send = (updates: readonly unknown[]) =>
    tell(
      PersonPhoneStatusList.of({
        now: clock.now(),
        phoneStatusUpdates: updates as PersonPhoneStatusUpdate[],
      }),
    );
  // The full state goes out right away, so later updates need to carry only the phones that
  // changed.
  send(company.all(kind));
  // The entities are read when the gathered ids are handed over, not when each change happens, so
  // an update shows the state of that moment.
  const sendSoon = gather<EntityId>((ids) => send([...ids].map((id) => company.get(kind, id))));
  return company.onChange.on((change) => {
    if (change.kind === kind) sendSoon(change.id);
  });
}

/**
 * The cards are given the url of the server only if it has pages.
 */
const pagesOf = ({ pages, url }: Server) => (pages === undefined ? undefined : url);

const act =
  (server: Server): Handler =>
  (content, exchange) => {
    const user = userOf(server, exchange);
    // Whoever is logged in as somebody else is turned away here, even with a valid loginId. The
    // refusal is the answer already, hence the undefined.
    if (requireLogin(exchange.asker).original) {
      exchange.refuse('you cannot access chat if you login as someone else');
      return undefined;
    }
    const { loginId = '' } = content as Partial<sending.ChatSendQueryContent>;
    // The loginId has to come from a subscription that still runs and belong to this very user;
    // one of somebody else is refused like an unknown one.
    if (server.chat.logins.get(loginId) !== user.jid) {
      throw new Refusal('INVALID_QUERY', 'This is no living login to the chat.');
    }
    // The first entry whose class fits wins, so a subclass would have to stand before its parent.
    const action = actions.find(([type]) => content instanceof type)?.[1];
    if (!action) throw new Refusal('INVALID_QUERY', 'What is to be done?');
    // The table no longer knows which content goes with which action, hence the casts; the
    // instanceof check has just made sure that they match.
    return action(server.chat, user, content as never, server) as Answer;
  };

/**
 * What an action returns becomes the answer to the client. An action may declare fewer parameters
 * if it does not need them all.
 */
type Action<T> = (chat: Chat, user: ChatUser, content: T, server: Server) => unknown;

/**
 * Lets the compiler check an action against its class of content while T is known, then widens the
 * pair so that all of them fit into one array.
 */
const on = <T extends sending.ChatSendQueryContent>(
  type: MessageClass<T>,
  action: Action<T>,
): readonly [MessageClass, Action<never>] => [type, action];

/** Only phones need them, for the number on their icon and for waking up. */
const nothing = () => {};

/**
 * Something new that clients can send needs an entry here, otherwise act refuses it as an invalid
 * query.
 */
const actions = [
  on(sending.ChatSendMessageQueryContent, send),
  on(sending.ChatDeleteMessageContent, remove),
  on(sending.ChatSendMarkRead, markRead),
  on(sending.ChatCreateVoteQueryContent, createVote),
  on(sending.ChatUpdateVoteQueryContent, updateVote),
  on(sending.ChatRequestHistoryContent, ({ archive }, { jid }, content) => archive.readHistory(jid, content)),
  on(sending.ChatRequestRecentsContent, ({ archive }, { jid }, content) => archive.readRecents(jid, content)),

  on(sending.ChatJoinRoomContent, rooms.joinRoom),
  on(sending.ChatLeaveRoomContent, rooms.leaveRoom),
  on(sending.ChatSendChatRoomCreateQueryContent, rooms.createRoom),
  on(sending.ChatSendChatRoomDeleteQueryContent, rooms.deleteRoom),
  on(sending.ChatSendChatRoomSubjectQueryContent, rooms.changeSubject),
  on(sending.ChatSendChatRoomUpdateQueryContent, rooms.updateRoom),
  on(sending.ChatSendInvitationQueryContent, rooms.invite),
  on(sending.ChatSendDeclineQueryContent, rooms.decline),
  on(sending.ChatRoomPrivilegeChangeRequestContent, rooms.changePrivilege),
  // The company has no partners whose rooms could be joined.
  on(sending.ChatRoomRequestRemoteRoomsContent, () => ChatRoomRequestRemoteRoomsResponse.of({ rooms: [] })),
  on(sending.ChatSendRemoveRemoteChatRoomContent, () => new sending.ChatSendRemoveRemoteChatRoomResponse()),

  on(sending.ChatBuddyUpdateContent, updateContact),
  on(sending.ChatSendSubscriptionEventQueryContent, changeSubscription),
  on(sending.ChatBuddyClearContent, (chat, user, { ownerJids = [] }, { logins }) => {
    // These are the contact lists of other people, so the role of the account decides. A user
    // without an account is refused too.
    if (logins.findAccount(user.jid)?.role !== 'admin') {
      throw new Refusal('ACCESS_DENIED', 'Only administrators may do this.');
    }
    for (const owner of ownerJids) chat.changeContacts(bareJid(owner), []);
  }),
  on(sending.ChatRequestVcardQueryContent, (chat, user, content, server) => {
    // Addresses that belong to nobody are left out without an error, as flatMap drops the empty
    // array.
    const wanted = (content.requestJids ?? []).flatMap((jid) => chat.users.get(bareJid(jid)) ?? []);
    return describeCards(wanted, server.company, pagesOf(server), user, content.knownVcardVersionsByJid);
  }),
  on(sending.ChatResolveJidContent, (chat, user, { unresolvedJid = '' }, { calls }) => {
    const { users, rooms: all } = chat;
    const { jid } = user;
    // A name that begins with '_call_17_@' gives the callId '17' and leads to the room of that
    // call, which may be created on the way. Any other name is tried as the address of a room,
    // then as its name.
    const [, callId] = /^_call_(.+)_@/.exec(unresolvedJid) ?? [];
    const room = callId
      ? roomOfCall(chat, calls, user, callId)
      : (all.get(unresolvedJid) ?? all.findByName(unresolvedJid));
    // A room to which the user does not belong is passed over as if it did not exist, and the
    // search goes on among the people.
    if (room?.members.has(jid)) {
      return sending.ChatResolveJidResponse.of({ resolvedJid: room.jid, groupChat: true });
    }
    const wanted = bareJid(unresolvedJid);
    const found = [...users.values()].find((one) => [one.jid, one.name.toLowerCase()].includes(wanted));
    // Finding nobody is no refusal: the answer then comes without a resolvedJid.
    return sending.ChatResolveJidResponse.of({ resolvedJid: found?.jid });
  }),
  on(sending.ChatSendPresenceQueryContent, (chat, user, { presenceStatus }) =>
    chat.setStatus(user, presenceStatus ?? PresencePresenceStatus.of({ online: true })),
  ),
  on(sending.ChatSendMissedCounters, nothing),
  on(sending.ChatSendSessionStatus, nothing),
];

const openSlot =
  (server: Server): Handler =>
  (content, exchange) => {
    // Also greetings and pictures come this way, of people who have no chat.
    requireLogin(exchange.asker);
    if (!(content instanceof ChatUploadSlotRequest)) throw new Refusal('INVALID_QUERY', 'Which file?');
    // The same pair of id and key finds the slot again when it is to be deleted, and when a link
    // in a message is examined for embeds.
    const { uploadId, key } = server.files.openSlot();
    return ChatUploadSlotResponse.of({
      uploadId,
      key,
      uploadUrl: `${server.url}v2/api/data/chatUpload`,
      downloadUrl: downloadUrl(server.url, content.filename ?? 'file'),
    });
  };

const closeSlot =
  ({ files }: Server): Handler =>
  (content, { asker }) => {
    requireLogin(asker);
    if (!(content instanceof ChatUploadSlotDeleteRequest)) throw new Refusal('INVALID_QUERY', 'Which file?');
    // A slot that is not found is no error. The answer is then false, and true means that a slot
    // was closed.
    const slot = files.findSlot(content.uploadId, content.key);
    if (slot) files.closeSlot(slot);
    return slot !== undefined;
  };
