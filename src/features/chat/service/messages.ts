import { ChatMessage, ChatMessageVoteInit, ChatMessageVoteOptionInit } from '#api/messages/chat-messages';
import {
  ChatCreateVoteQueryContent,
  ChatDeleteMessageContent,
  ChatRequestHistoryContent,
  ChatRequestHistoryResponseContent,
  ChatSendMessageQueryContent,
  ChatSendMessageResponseContent,
  type ChatSendQueryContent,
  ChatUpdateVoteQueryContent,
} from '#api/messages/chat-sending';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { ChatHistory, ChatService, HistoryRequest, OutgoingMessage } from '../contract/chat';
import { senderJid } from '../contract/chat-message';
import type { ChatContext } from './context';
import type { ChatQuery } from './send-queue';

const log = getLogger('ChatService');
const { fixNativeUrls } = MobileNativeHelper;
/** Clocks of server and client may differ by this much, after what is known of it. */
const clockToleranceMsecs = 5 * 60_000;
/** Later than anything said until now, also for those whose clock is wrong by months. */
const laterMsecs = 365 * 24 * 3600_000;
const searchedAtOnce = 100;

type Messages = Pick<
  ChatService,
  | 'sendMessage'
  | 'sendTypingIndication'
  | 'updateAndSendMessageReactions'
  | 'deleteMessage'
  | 'createVote'
  | 'updateVotes'
  | 'requestHistory'
>;

/** What the user does with messages. */
export function messages(context: ChatContext): Messages {
  const { queue } = context;
  /** Whether the user is writing, by conversation; what is no longer so when its turn comes holds up no message. */
  const typing = new Map<string, ChatSendMessageQueryContent>();

  const deleteMessage: Messages['deleteMessage'] = async (
    { stableId, databaseId, groupChat },
    deleteForRemote,
  ) => {
    if (!stableId && !databaseId) return;
    const content = ChatDeleteMessageContent.of({ stableId, databaseId, groupChat, deleteForRemote });
    await logged(`deleteMessage ${databaseId}`, queue.performQuery(content));
  };

  return {
    deleteMessage,

    async sendMessage(message) {
      const { receiverUri, text, html, updateFor, onlyForMe, senderId, triedSince } = message;
      if (!receiverUri.trim()) return;
      if (!text.trim() && !html?.trim() && !updateFor) return;
      // Other clients would go on showing the old text.
      if (updateFor && !text.trim() && !html?.trim()) {
        await deleteMessage(updateFor, !onlyForMe);
        return;
      }
      let arrived: ChatMessage | undefined;
      const since = (triedSince ?? context.around.clock.now()) - context.clockAheadMsecs;
      const query = async (attempt: number) => {
        // Before the session, nobody knows what the user may do.
        if (!context.maySend) throw new Error('The user may not write messages');
        // The answer may have got lost after the server had taken the message.
        const isRepeated = attempt > 0 || !!triedSince;
        if (isRepeated && !updateFor && senderId)
          arrived = await findArrived(context, message, since, (one) => one.senderId === senderId);
        return arrived ? undefined : contentOf(message);
      };
      const [answer] = await logged(`sendMessage ${receiverUri}`, queue.performQuery(query));
      log.i(`Send message to ${receiverUri} done`)();
      const taken = arrived ?? answer;
      return taken instanceof ChatMessage || taken instanceof ChatSendMessageResponseContent
        ? taken.stableId
        : undefined;
    },

    async sendTypingIndication(groupChat, receiverUri, typingIndication) {
      if (!context.maySend) return;
      const content = ChatSendMessageQueryContent.of({ groupChat, receiverUri, typingIndication });
      typing.set(receiverUri, content);
      await queue.performQuery(() => (typing.get(receiverUri) === content ? content : undefined));
    },

    async updateAndSendMessageReactions(change) {
      const { stableId, senderId, groupChat } = change.message;
      if (!context.maySend) return;
      if (!stableId && !senderId) throw new Error('referenced message has no stable id or sender id');
      // A notification knows little more of its message than the ids.
      const { chatMessageReactions = context.recents.find(stableId)?.chatMessageReactions } = change.message;
      const message = { ...change.message, chatMessageReactions };
      await context.reactions.change({ ...change, message }, (reactions) => {
        const embedReactions = [...reactions];
        const content = { replyToStableId: stableId, replyToSenderId: senderId, groupChat, embedReactions };
        return logged('sendMessageReactions', queue.performQuery(ChatSendMessageQueryContent.of(content)));
      });
    },

    async createVote({ targetJid, groupChat, question, options, multiselect, timeoutMsecs }) {
      const vote = ChatMessageVoteInit.of({
        options: options.map((text) => ChatMessageVoteOptionInit.of({ text })),
        multiselect,
        timeout: timeoutMsecs,
      });
      const content = { receiverUri: targetJid, groupChat, text: question, vote };
      const isIt = (message: ChatMessage) => !!message.vote && message.text === question;
      await queue.performQuery(sendOnce(context, ChatCreateVoteQueryContent.of(content), content, isIt));
    },

    async updateVotes(voteStableId, groupChat, added, removed) {
      const addVoteForIndices = [...added];
      const removeVoteForIndices = [...removed];
      const content = { voteStableId, groupChat, addVoteForIndices, removeVoteForIndices };
      await queue.performQuery(ChatUpdateVoteQueryContent.of(content));
    },

    async requestHistory(request) {
      const historyDate = request.historyDate ?? new Date(context.around.clock.now() + laterMsecs);
      const history = historyOf(await queue.performQuery(historyContent({ ...request, historyDate })));
      context.remember(history.messages);
      return history;
    },
  };
}

async function logged<T>(what: string, done: Promise<T>): Promise<T> {
  try {
    return await done;
  } catch (error) {
    log.reason(what, error)();
    throw error;
  }
}

function contentOf(message: OutgoingMessage): ChatSendMessageQueryContent {
  const { groupChat, receiverUri, text, html, replyTo, replyText, replyHtml, updateFor, senderId } = message;
  return ChatSendMessageQueryContent.of({
    senderId: updateFor ? undefined : senderId,
    groupChat,
    receiverUri,
    text: fixNativeUrls(text),
    html: fixNativeUrls(html),
    typingIndication: 'None',
    replyToHtml: fixNativeUrls(replyHtml) || undefined,
    replyToText: replyHtml ? undefined : fixNativeUrls(replyText || replyTo?.text),
    replyToJid: replyTo?.originalSourceJid || replyTo?.sourceJid,
    replyToStableId: replyTo?.stableId,
    replyToSenderId: replyTo?.senderId,
    updateToStableId: updateFor?.stableId,
  });
}

type Place = Pick<OutgoingMessage, 'receiverUri' | 'groupChat'>;

/** For what would come into being twice: its answer may have got lost after the server had taken it. */
export function sendOnce(
  context: ChatContext,
  content: ChatSendQueryContent,
  place: Place,
  isIt: (message: ChatMessage) => boolean,
): ChatQuery {
  const since = context.around.clock.now() - context.clockAheadMsecs;
  const isOwn = (message: ChatMessage) =>
    isIt(message) && JidHelper.bareJidEquals(senderJid(message), context.ownJid);
  return async (attempt) => {
    const isThere = attempt > 0 && (await findArrived(context, place, since, isOwn));
    return isThere ? undefined : content;
  };
}

async function findArrived(
  context: ChatContext,
  { receiverUri, groupChat }: Place,
  since: number,
  isIt: (message: ChatMessage) => boolean,
): Promise<ChatMessage | undefined> {
  const afterDate = new Date(since - clockToleranceMsecs);
  // A busy room may have gone on for long since.
  for (let startCount = 0; ; startCount += searchedAtOnce) {
    const range = { startCount, endCount: startCount + searchedAtOnce, afterDate };
    const request = historyContent({ jids: [receiverUri], groupChat, ...range });
    const { haveMore, messages } = historyOf(await context.queue.sendNow(request));
    const found = messages.find(isIt);
    if (found || !haveMore || !messages.length) return found;
  }
}

const historyContent = (request: HistoryRequest): ChatRequestHistoryContent =>
  ChatRequestHistoryContent.of({
    requestJids: [...request.jids],
    groupChat: request.groupChat,
    searchTerm: request.searchTerm,
    todoStates: request.todoStates && [...request.todoStates],
    requestHistoryDate: request.historyDate,
    requestHistoryStartCount: request.startCount,
    requestHistoryEndCount: request.endCount,
    afterDate: request.afterDate,
  });

function historyOf(answer: readonly unknown[]): ChatHistory {
  const pages = answer.filter((content) => content instanceof ChatRequestHistoryResponseContent);
  return {
    haveMore: answer.length > 0 && pages.every(({ haveMore }) => haveMore),
    messages: pages.flatMap(({ messages = [] }) => messages),
  };
}
