import {
  ChatBuddyClearContent,
  ChatBuddyUpdateContent,
  ChatResolveJidContent,
  ChatResolveJidResponse,
  ChatSendSubscriptionEventQueryContent,
} from '#api/messages/chat-sending';
import { RejectionReason } from '#foundation/contract/errors';
import { getLogger } from '#foundation/contract/logging';
import { isActingForOther } from '../contract/access';
import type { ChatService } from '../contract/chat';
import type { ChatContext } from './context';

const log = getLogger('ChatService');

type ContactActions = Pick<
  ChatService,
  'updateChatBuddy' | 'deleteChatBuddy' | 'clearChatBuddies' | 'sendSubscriptionEvent' | 'resolveJid'
>;

/** What the user does with their contacts. */
export function contactActions({ queue, around }: ChatContext): ContactActions {
  const refuse = (titleKey: string) => RejectionReason.from(undefined, { titleKey, hideReason: true });
  return {
    async updateChatBuddy(buddyJid, nickname, groups) {
      if (!buddyJid || !(nickname || groups)) throw refuse('app.vcard.update.failed');
      const content = { buddyJid, nickname: nickname || undefined, groups: groups && [...groups] };
      try {
        await queue.ask(ChatBuddyUpdateContent.of(content));
      } catch (error) {
        log.reason(`updateChatBuddy ${buddyJid}`, error)();
        if (isActingForOther(error)) {
          around.notifications.publishError(undefined, { key: 'error.admin.chat-access' });
        }
        throw error;
      }
    },

    async deleteChatBuddy(buddyJid) {
      if (!buddyJid) throw refuse('app.vcard.buddy.delete.failed');
      await queue.ask(ChatBuddyUpdateContent.of({ buddyJid, remove: true }));
    },

    async clearChatBuddies(ownerJids) {
      await queue.ask(ChatBuddyClearContent.of({ ownerJids: [...ownerJids] }));
    },

    async sendSubscriptionEvent(jid, event, nickName, groups) {
      const content = { jid, event, nickName, groups: groups && [...groups] };
      await queue.ask(ChatSendSubscriptionEventQueryContent.of(content));
    },

    async resolveJid(unresolvedJid) {
      const [response] = await queue.ask(ChatResolveJidContent.of({ unresolvedJid }));
      if (!(response instanceof ChatResolveJidResponse)) {
        throw new Error('Invalid response to resolveJid received');
      }
      return { resolvedJid: response.resolvedJid, groupChat: response.groupChat };
    },
  };
}
