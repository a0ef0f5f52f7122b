import { Component, computed, inject, input, model, output } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { EmojiPreferences } from '#features/chat/contract/emoji-preferences';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { getReactionsForMessage } from '#features/chat/shared/reaction-suggestions';
import type { ChatNotificationInfo } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { conversationOf } from '#ui/frame/notification';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { messageReader } from './read-message';

/** Answers a message where it was read, without leaving what one works on. */
@Component({
  selector: 'chat-answer',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'stack', '(keydown.escape)': 'leave($event)' },
  template: `
    <form class="line" (submit)="reply($event)">
      <input
        class="input grow"
        autocomplete="off"
        [attr.aria-label]="'app.notification.chat.reply' | translate"
        [placeholder]="'app.notification.chat.placeholder' | translate"
        [value]="text()"
        (input)="text.set($any($event.target).value)"
      />
      @if (text().trim()) {
        <button class="btn btn-icon btn-solid" type="submit" [text-tooltip]="'generic.send' | translate">
          <i class="icon icon-send" aria-hidden="true"></i>
        </button>
      } @else {
        <button
          class="btn btn-icon"
          type="button"
          [text-tooltip]="'app.notification.chat.mark-as-read' | translate"
          (click)="markRead()"
        >
          <i class="icon icon-check-all" aria-hidden="true"></i>
        </button>
      }
    </form>
    @if (info().stableId && !info().isReaction) {
      <div class="line reactions">
        @for (reaction of reactions(); track reaction) {
          <button class="btn btn-icon btn-quiet" type="button" (click)="react(reaction)">{{ reaction }}</button>
        }
      </div>
    }
  `,
  styles: `
    /* Only for whoever turns to the message, as most are just read. */
    .reactions { display: none; }
    :host-context(ui-toast:is(:hover, :focus-within)) .reactions { display: flex; }
  `,
})
export class ChatAnswerComponent {
  readonly info = input.required<ChatNotificationInfo>();
  /** Not sent yet. */
  readonly text = model('');
  readonly answered = output();

  private readonly chat = inject(ChatService, { optional: true });
  private readonly outbox = inject(ChatOutbox, { optional: true });
  private readonly notifications = inject(NotificationService);

  private readonly emojis = inject(EmojiPreferences, { optional: true });
  private readonly used = this.emojis && dataEventToSignal(this.emojis.topReactions);
  protected readonly reactions = computed(() => {
    const favourites = this.emojis?.top(this.used?.() ?? {}) ?? [];
    return getReactionsForMessage(3, { favourites });
  });
  private readonly read = messageReader();
  private busy = false;

  protected async reply(event: Event): Promise<void> {
    event.preventDefault();
    const text = this.text().trim();
    if (!text) return;
    await this.run(async () => {
      const receiverUri = conversationOf(this.info()) ?? '';
      await this.outbox?.add({ groupChat: this.info().groupChat, receiverUri, text });
      this.text.set('');
      this.markRead();
    });
  }

  protected markRead(): void {
    this.read(this.info());
    this.answered.emit();
  }

  protected react(reaction: string): Promise<void> {
    const { stableId = '', senderId = '', groupChat } = this.info();
    return this.run(() =>
      this.chat?.updateAndSendMessageReactions({ message: { stableId, senderId, groupChat }, reaction }),
    );
  }

  protected leave(event: Event): void {
    event.stopPropagation();
    (event.target as HTMLElement).blur();
  }

  /** What was typed stays until it is safe, and goes once however often somebody presses Enter. */
  private async run(action: () => unknown): Promise<void> {
    if (this.busy) return;
    this.busy = true;
    try {
      await action();
    } catch (error) {
      this.notifications.publishError(error, { key: 'app.notification.chat.failed' });
    }
    this.busy = false;
  }
}
