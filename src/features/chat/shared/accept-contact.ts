import type { ChatService } from '../contract/chat';

/** Allows somebody who has asked to see the user, and asks for the same. */
export async function acceptContact(
  chat: Pick<ChatService, 'sendSubscriptionEvent'>,
  jid: string,
): Promise<void> {
  await chat.sendSubscriptionEvent(jid, 'SubscribeConfirmation', '', []);
  await chat.sendSubscriptionEvent(jid, 'SubscribeRequest', '', []);
}
