/*
 * Keeps the contact lists of chat users: a plain update touches only the list of its owner, a
 * subscription event changes the lists of both people. Either way setContact works out a new list,
 * in which one entry is replaced, added or dropped, and hands it to the chat.
 */
import type {
  ChatBuddyUpdateContent,
  ChatSendSubscriptionEventQueryContent,
} from '#api/messages/chat-sending';
import { ContactListItem } from '#api/messages/presence';
import { Refusal } from '../queries/exchange';
import type { Chat } from './chat';
import { bareJid, type ChatUser } from './users';

/** Names a contact, puts them into groups or removes them. */
export function updateContact(chat: Chat, { jid: owner }: ChatUser, content: ChatBuddyUpdateContent): void {
  const jid = bareJid(content.buddyJid);
  if (content.remove) {
    setContact(chat, owner, jid, undefined);
    return;
  }
  const { nickname: name, groups } = content;
  // Only what was given is passed on, so a missing field keeps its old value. An empty nickname
  // counts as missing, an empty list of groups does replace the old one.
  setContact(chat, owner, jid, { ...(name && { name }), ...(groups && { groups }) });
}

/** People ask each other before they become contacts. */
export function changeSubscription(
  chat: Chat,
  user: ChatUser,
  { jid, event, nickName: name, groups }: ChatSendSubscriptionEventQueryContent,
): void {
  const other = chat.users.get(bareJid(jid));
  if (!other) throw new Refusal('NOT_FOUND', 'There is nobody at this address.');
  if (event === 'UnsubscribeRequest' || event === 'UnsubscribeConfirmation') {
    setContact(chat, user.jid, other.jid, undefined);
    setContact(chat, other.jid, user.jid, undefined);
    return;
  }
  const chosen = { ...(name && { name }), ...(groups && { groups }) };
  const isKnown = chat.contactsOf(other.jid).some(({ jid, visible }) => visible && jid === user.jid);
  const asks = event === 'SubscribeRequest' && !isKnown;
  const state = { subscriptionState: asks ? 'None' : 'Both', visible: !asks } as const;
  // If A asks B, who does not list A yet, both entries are hidden with state 'None', pendingOut
  // for A and pendingIn for B. Once B confirms, both become visible with 'Both' and nothing is
  // pending.
  setContact(chat, user.jid, other.jid, { ...chosen, ...state, pendingOut: asks, pendingIn: false });
  setContact(chat, other.jid, user.jid, { ...state, pendingIn: asks, pendingOut: false });
}

function setContact(
  chat: Chat,
  owner: string,
  jid: string,
  fields: Partial<ContactListItem> | undefined,
): void {
  const items = chat.contactsOf(owner);
  const others = items.filter((item) => item.jid !== jid);
  if (!fields) {
    chat.changeContacts(owner, others);
    return;
  }
  const { personId, name } = chat.users.get(jid) ?? {};
  const known = items.find((item) => item.jid === jid) ?? { jid, personId, name };
  // The new fields come last and win; a first entry starts from the person and name of the chat
  // user.
  const changed = ContactListItem.of({ ...known, ...fields });
  // It keeps its place.
  const isKnown = others.length < items.length;
  chat.changeContacts(
    owner,
    isKnown ? items.map((item) => (item.jid === jid ? changed : item)) : [...items, changed],
  );
}
