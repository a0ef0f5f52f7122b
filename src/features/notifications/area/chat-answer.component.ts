import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  model,
  output,
  untracked,
} from '@angular/core';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { emptyDraft } from '#features/chat/contract/draft';
import { EmojiPreferences } from '#features/chat/contract/emoji-preferences';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { KeptDrafts } from '#features/chat/shared/kept-drafts';
import { injectMayWriteTo } from '#features/chat/shared/may-write';
import { getReactionsForMessage } from '#features/chat/shared/reaction-suggestions';
import { JidHelper } from '#foundation/contract/jids';
import { BrowserStorageService } from '#foundation/contract/storage';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import type { ChatNotificationInfo } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { conversationOf } from '#ui/frame/notification';
import { injectRequest } from '#ui/frame/shared/request';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

const failed = 'app.notification.chat.failed';

/** Answers a message where it was read, without leaving what one works on. */
@Component({
  selector: 'chat-answer',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'stack', '(keydown.escape)': 'leave($event)' },
  template: `
    @if (!isRefused() && sent(); as words) {
      <p class="line muted">
        <i class="icon icon-check" aria-hidden="true"></i>
        <span class="cut"><span class="visually-hidden">{{ 'app.notification.chat.sent' | translate }} </span>{{ words }}</span>
      </p>
    }
    <form class="line" (submit)="reply($event)">
      @if (mayWrite()) {
        <input
          class="input grow"
          autocomplete="off"
          [attr.aria-label]="'app.notification.chat.reply' | translate"
          [placeholder]="'app.notification.chat.placeholder' | translate"
          [value]="text()"
          (input)="text.set($any($event.target).value)"
        />
      }
      @if (text().trim()) {
        <button class="btn btn-icon btn-solid" type="submit" [text-tooltip]="'generic.send' | translate">
          <i class="icon icon-send" aria-hidden="true"></i>
        </button>
      } @else {
        <button
          class="btn btn-icon"
          type="button"
          [text-tooltip]="'app.notification.chat.mark-as-read' | translate"
          (click)="dismissed.emit()"
        >
          <i class="icon icon-check-all" aria-hidden="true"></i>
        </button>
      }
    </form>
    @if (reacts() && mayWrite() && info().stableId && !info().isReaction) {
      <div class="line">
        @for (reaction of reactions(); track reaction) {
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [attr.aria-pressed]="given().includes(reaction)"
            (click)="react(reaction)"
          >
            {{ reaction }}
          </button>
        }
      </div>
    }
  `,
})
export class ChatAnswerComponent {
  readonly info = input.required<ChatNotificationInfo>();
  readonly reacts = input(false);
  /** Not sent yet. */
  readonly text = model('');
  /** The last answer, which would be gone without a trace; below the next message, it would seem to answer that one. */
  protected readonly sent = linkedSignal({ source: () => this.info().stableId, computation: () => '' });
  readonly answered = output();
  /** The user has nothing to say to it. */
  readonly dismissed = output();

  private readonly chat = inject(ChatService, { optional: true });
  private readonly outbox = inject(ChatOutbox, { optional: true });
  private readonly waiting = this.outbox && dataEventToSignal(this.outbox.waiting);
  /** Another notification says so. */
  protected readonly isRefused = computed(() =>
    this.waiting?.()?.some(
      ({ state, message }) =>
        state === 'Failed' &&
        message.text === this.sent() &&
        message.receiverUri === conversationOf(this.info()),
    ),
  );
  private readonly login = inject(LoginService);
  private readonly request = injectRequest();
  private readonly notifications = inject(NotificationService);
  private readonly keyboard = inject(WindowKeyboard);

  private readonly mayWriteTo = injectMayWriteTo();
  protected readonly mayWrite = computed(() => this.mayWriteTo(conversationOf(this.info())));

  private readonly emojis = inject(EmojiPreferences, { optional: true });
  private readonly used = this.emojis && dataEventToSignal(this.emojis.topReactions);
  protected readonly reactions = computed(() => {
    const favourites = this.emojis?.top(this.used?.() ?? {}) ?? [];
    return getReactionsForMessage(3, { favourites });
  });
  /** Nobody has reacted to a message that has just come. */
  protected readonly given = linkedSignal<string | undefined, readonly (string | undefined)[]>({
    source: () => this.info().stableId,
    computation: () => [],
  });

  constructor() {
    const stop = this.chat?.onChatMessageUpdated.on(({ stableId, chatMessageReactions }) => {
      if (!chatMessageReactions || stableId !== untracked(this.info).stableId) return;
      const ownJid = this.login.user.value?.userChatId;
      const isOwn = (jid: string | undefined) => JidHelper.bareJidEquals(jid, ownJid);
      const own = chatMessageReactions.filter(({ senders }) => senders?.some(isOwn));
      this.given.set(own.map(({ reaction }) => reaction));
    });
    inject(DestroyRef).onDestroy(() => stop?.());
    this.keepDraft();
  }

  protected async reply(event: Event): Promise<void> {
    event.preventDefault();
    const text = this.text().trim();
    if (!text) return;
    // Whoever goes on typing writes the next message already, to the same person.
    (event.target as HTMLFormElement).reset();
    this.text.set('');
    this.sent.set(text);
    try {
      const receiverUri = conversationOf(this.info()) ?? '';
      await this.outbox?.add({ groupChat: this.info().groupChat, receiverUri, text });
      this.answered.emit();
    } catch (error) {
      this.sent.set('');
      this.text.update((next) => `${text} ${next}`.trim());
      this.notifications.publishError(error, { key: failed });
    }
  }

  /** What was not sent when the application ended stands in the conversation. */
  private keepDraft(): void {
    const kept = new KeptDrafts(inject(BrowserStorageService));
    const jid = computed(() => conversationOf(this.info()) ?? '');
    effect((onCleanup) => onCleanup(kept.onSentElsewhere(jid(), () => this.text.set(''))));
    const draft = computed(() => {
      const words = Object.assign(document.createElement('p'), { textContent: this.text() });
      return { ...emptyDraft, editorInnerHTML: words.textContent && words.outerHTML };
    });
    const keep = () => kept.keep(draft(), untracked(jid));
    effect(keep);
    inject(DestroyRef).onDestroy(keep);
  }

  protected async react(reaction: string): Promise<void> {
    const { stableId = '', senderId = '', groupChat } = this.info();
    const given = !this.given().includes(reaction);
    const change = { message: { stableId, senderId, groupChat }, reaction, given };
    const receiverUri = conversationOf(this.info()) ?? '';
    await this.request.run(async () => {
      await this.outbox?.add({ groupChat, receiverUri, text: '', reaction: change });
      // By now, it may stand below the next message.
      if (this.info().stableId === stableId)
        this.given.update((all) => (given ? [...all, reaction] : all.filter((one) => one !== reaction)));
    }, failed);
  }

  protected leave(event: Event): void {
    event.stopPropagation();
    this.keyboard.release();
  }
}
