import { Injectable, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ChatService } from '../contract/chat';
import type { MessageBoxInfo } from '../contract/message-box';
import { ChatOutbox } from '../contract/outbox';
import { EmojiPreferences } from '../emoji/emoji-preferences';
import { HeldMessages, postLetter } from '../outbox/held-messages';
import type { Composition, Written } from './composition';
import { invitedJids, withoutInvites } from './schema';
import { toLetter } from './submit';

const log = getLogger('MessageBox');
const failureMsecs = 2000;

/** Sends what is in the box, and puts back what could not be sent. */
@Injectable()
export class MessageSender {
  private readonly chat = inject(ChatService);
  private readonly outbox = inject(ChatOutbox);
  private readonly heldMessages = inject(HeldMessages);
  private readonly emojis = inject(EmojiPreferences);
  private readonly features = inject(AccessCheckerService);
  private readonly notifications = inject(NotificationService);

  readonly inviting = signal(false);
  /** Just now. */
  readonly failed = signal(false);
  /** On its way to the outbox, and the last own message until then; `done` is false when all of it is back in the box. */
  sending?: { readonly before: string | undefined; readonly done: Promise<boolean> };

  async send(composition: Composition, info: MessageBoxInfo): Promise<void> {
    const before = info.latestOwnChatMessage()?.stableId;
    const written = composition.handOver();
    // Whoever writes here has the conversation before their eyes.
    if (!written.draft.updateFor) this.chat.markAnswered(info.conversation().jid);
    const sending = { before, done: this.post(composition, info, written) };
    this.sending = sending;
    await sending.done;
    if (this.sending === sending) this.sending = undefined;
  }

  private async post(composition: Composition, info: MessageBoxInfo, written: Written): Promise<boolean> {
    const { draft, files } = written;
    const conversation = info.conversation();
    const updateFor = draft.updateFor && (info.presentOf(draft.updateFor) ?? draft.updateFor);
    let { doc } = written;
    try {
      // What the server can refuse comes first, so that a second attempt never sends anything twice.
      const invited = new Set<string>();
      try {
        await this.invite(invitedJids(doc), conversation.jid, (jid) => invited.add(jid));
      } finally {
        doc = withoutInvites(doc, invited);
      }
      composition.sent(written);
      const compact = this.features.isEnabled({ name: 'compactTimeline' });
      if (!updateFor) info.sent();
      const letter = toLetter(conversation, { ...draft, updateFor }, doc, compact);
      if (files.length) this.heldMessages.add(letter, files);
      else await postLetter(this.outbox, letter);
      this.emojis.rememberEmojis(letter.message.text).catch((error) => log.reason('Used emojis', error)());
      return true;
    } catch (error) {
      log.reason('Send message', error)();
      this.notifications.publishError(error);
      composition.putBack({ draft, doc, files });
      this.showFailure();
      return false;
    }
  }

  showFailure(): void {
    this.failed.set(true);
    setTimeout(() => this.failed.set(false), failureMsecs);
  }

  /** Waits for all of them, so that nobody is asked a second time because of somebody else. */
  private async invite(
    jids: readonly string[],
    room: string,
    onInvited: (jid: string) => void,
  ): Promise<void> {
    if (!jids.length) return;
    this.inviting.set(true);
    const invite = async (jid: string) => {
      await this.chat.sendInvite(jid, room);
      onInvited(jid);
    };
    const outcomes = await Promise.allSettled(jids.map(invite));
    this.inviting.set(false);
    const refused = outcomes.find(({ status }) => status === 'rejected');
    if (refused) throw (refused as PromiseRejectedResult).reason;
  }
}
