/*
 * Opens polls as chat messages and records votes in them. A new poll goes out through post like
 * other text, and the message then carries all state of the poll: for each option, the addresses
 * of those who chose it. A vote finds this message by its stable id, works out a new list of
 * options and hands the whole poll to change.
 */
import { ChatMessageVote, ChatMessageVoteOption } from '#api/messages/chat-messages';
import {
  type ChatCreateVoteQueryContent,
  ChatSendMessageResponseContent,
  type ChatUpdateVoteQueryContent,
} from '#api/messages/chat-sending';
import { Refusal } from '../queries/exchange';
import type { Chat } from './chat';
import { change, find } from './delivery';
import { post } from './messages';
import type { ChatUser } from './users';

export function createVote(
  chat: Chat,
  sender: ChatUser,
  { receiverUri, groupChat, text, html, vote }: ChatCreateVoteQueryContent,
): ChatSendMessageResponseContent {
  const { options = [], multiselect, timeout } = vote ?? {};
  // The query gives timeout as a span, the poll keeps the moment it ends: at 1000, a timeout of
  // 500 is stored as 1500. Zero or none means that it stays open.
  const poll = ChatMessageVote.of({
    options: options.map((option) => ChatMessageVoteOption.of({ text: option.text, voterJids: [] })),
    multiselect,
    timeout: timeout ? chat.clock.now() + timeout : undefined,
  });
  const { stableId } = post(chat, sender, { receiverUri, groupChat, text, html, vote: poll });
  return ChatSendMessageResponseContent.of({ stableId });
}

export function updateVote(chat: Chat, voter: ChatUser, content: ChatUpdateVoteQueryContent): void {
  const { voteStableId: stableId, addVoteForIndices = [], removeVoteForIndices = [] } = content;
  const message = find(chat, voter, { stableId, databaseId: undefined });
  const { vote } = message;
  // The end itself already counts as over: a poll that ends at 1500 refuses a vote at 1500.
  if (!vote || (vote.timeout && vote.timeout <= chat.clock.now())) {
    throw new Refusal('INVALID_QUERY', 'There is no such poll, or it has ended.');
  }
  const options = (vote.options ?? []).map(({ text, voterJids = [] }, index) => {
    // Taking the voter out first keeps each address single, however often the same vote arrives.
    // An index in both lists counts as a vote, because isNew alone is enough.
    const others = voterJids.filter((jid) => jid !== voter.jid);
    const isNew = addVoteForIndices.includes(index);
    const stays = voterJids.includes(voter.jid) && !removeVoteForIndices.includes(index);
    const voters = isNew || stays ? [...others, voter.jid] : others;
    return ChatMessageVoteOption.of({ text, voterJids: voters, voteCount: voters.length });
  });
  change(chat, message, { vote: ChatMessageVote.of({ ...vote, options }) });
}
