import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, model, output, signal } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import {
  type AppNotification,
  chatNotificationTitle,
  hasLoadingIndicator,
  lineText,
  type NotificationText,
  type NotificationType,
} from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { conversationOf } from '#ui/frame/notification';
import { ToastComponent, type Tone, toastIcons } from '#ui/widgets/toast';
import { shownOf } from './cards';
import { ChatAnswerComponent } from './chat-answer.component';
import { conversationOpener } from './open-conversation';
import { messageReader } from './read-message';
import { notificationViewerApp } from './viewer-app';

const tones: Partial<Record<NotificationType, Tone>> = { Error: 'danger', Warn: 'warning' };

/** Long texts are cut here, and read in a popup. */
const readable: readonly NotificationType[] = ['Error', 'Warn', 'AutoUpdateInfo', 'ConfirmLogout'];
const aboutConversation: readonly NotificationType[] = ['ChatMessage', 'ChatOnline', 'ChatBuddyInvitation'];

@Component({
  selector: 'notification-item',
  imports: [ChatAnswerComponent, NgTemplateOutlet, AvatarComponent, ToastComponent],
  host: {
    '(auxclick)': '$event.button === 1 && close()',
    '(pointerenter)': 'attended.set(true)',
    '(focusin)': 'attended.set(true)',
    '[class.answered]': 'answered()',
  },
  template: `
    @let shown = notification();
    <ui-toast
      [heading]="title() ?? say(shown.message)"
      [tone]="tone()"
      [expiresAfterMs]="answer() ? undefined : shown.expiresAfterDisplayedMs"
      [subject]="shown.id"
      (closed)="close()"
      (expired)="remove()"
    >
      @if (shown.chatInfo; as info) {
        <avatar
          toast-picture
          avatarSize="Medium"
          [contactId]="info.presencePersonId"
          [jid]="info.presenceJid"
          [name]="info.presenceDisplayName ?? info.displayName"
        />
      } @else {
        <i toast-picture [class]="'icon icon-' + icon()" aria-hidden="true"></i>
      }
      @if (shown.chatInfo; as info) {
        <time toast-note class="muted caption num">{{ time(info.timestamp) }}</time>
      }
      <ng-template #text>
        @for (line of lines(); track $index) { <span [class.muted]="!title()">{{ say(line) }}</span> }
        <span class="pictures">
          @for (line of lines(); track $index) {
            @if (line.picture; as picture) { <img [src]="picture" alt="" /> }
          }
        </span>
      </ng-template>
      @if (lines().length && action(); as act) {
        <button class="lines" type="button" (click)="act()"><ng-container [ngTemplateOutlet]="text" /></button>
      } @else {
        <div class="lines"><ng-container [ngTemplateOutlet]="text" /></div>
      }
      @if (isLoading()) { <progress class="progress"></progress> }
      @if (shown.notificationType === 'ChatMessage' && shown.chatInfo) {
        <chat-answer
          class="toast-body"
          [info]="shown.chatInfo"
          [reacts]="attended() || unfolded()"
          [(text)]="answer"
          (answered)="markRead()"
          (dismissed)="markRead(); close()"
        />
      } @else if (shown.buttons.length) {
        <div class="toast-body line">
          @for (button of shown.buttons; track $index) {
            <button class="btn" type="button" [class.btn-solid]="$first" (click)="press($index)">
              {{ say({ msg: button.message, key: button.messageKey }) }}
            </button>
          }
        </div>
      }
    </ui-toast>
  `,
  styles: `
    time { margin-inline-start: var(--space-2); }
    .lines { display: grid; width: 100%; color: inherit; text-align: start; }
    .lines > span { display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 4; overflow: hidden; overflow-wrap: anywhere; }
    .lines > .pictures { display: flex; gap: var(--space-1); }
    /* So high before it has come, too, and a wide one shows its beginning. */
    img { height: 5rem; min-width: 2rem; margin-block: var(--space-1); border-radius: var(--radius-s); object-fit: cover; object-position: 0; transition: none; }
    /* A card that doesn't fit whole is left out, and calls or other lists leave no room for pictures. */
    :host-context(call-column:has([data-call])) img { height: 0; margin: 0; }
    @container notices (height < 20rem) { img { height: 0; margin: 0; } }
    @container notices (height < 45rem) { :host-context(notification-item:has(.pictures > img) ~ notification-item) img { height: 0; margin: 0; } }
    /* They wait until the pointer has left the buttons, which would move. */
    :host-context(notification-toasts:has(:is(button, input):hover)) img { transition: height 0s 1e6s, margin 0s 1e6s; }
    .line { flex-wrap: wrap; }
    /* On a phone, several of them would cover everything. */
    @media (max-width: 40rem) { :host(:not(:first-child, .answered)) chat-answer { display: none; } }
  `,
})
export class NotificationComponent {
  readonly notification = input.required<AppNotification>();
  /** Messages of the same person that nobody has read yet. */
  readonly earlier = input<readonly AppNotification[]>([]);
  /** Offers all at once, not only to whoever turns to it. */
  readonly unfolded = input(false);
  /** What the user has typed and not sent yet. */
  readonly answer = model('');
  /** The user has done with it, whatever else keeps it on the screen. */
  readonly done = output();

  /** Whoever has turned to it once is offered more from then on: a card that shrank again would move those below it away from the pointer. */
  protected readonly attended = signal(false);
  protected readonly answered = linkedSignal<string, boolean>({
    source: this.answer,
    computation: (answer, before) => before?.value || !!answer,
  });

  private readonly service = inject(NotificationService);
  private readonly texts = inject(TranslateService);
  private readonly app = inject(AppRef);
  private readonly openConversation = conversationOpener();
  private readonly read = messageReader();

  protected readonly title = computed(() => chatNotificationTitle(this.notification()));
  private readonly shown = computed(() => shownOf({ earlier: this.earlier(), latest: this.notification() }));
  protected readonly lines = computed(() => {
    const { message, subMessages } = this.notification();
    const said = this.shown().flatMap((one) => one.message ?? []);
    return this.title() && message ? [...said, ...subMessages] : subMessages;
  });
  protected readonly isLoading = computed(() => hasLoadingIndicator(this.notification()));
  protected readonly tone = computed((): Tone => {
    const { iconCssClass, notificationType } = this.notification();
    return (
      (iconCssClass?.match(/tone-(\w+)/)?.[1] as Tone | undefined) ?? tones[notificationType] ?? 'accent'
    );
  });
  protected readonly icon = computed(
    () => this.notification().iconCssClass?.match(/icon-([\w-]+)/)?.[1] ?? toastIcons[this.tone()],
  );

  /** What a click on the text does; nothing for what says everything already. */
  protected readonly action = computed(() => {
    const { notificationType, chatInfo } = this.notification();
    const jid = chatInfo && conversationOf(chatInfo);
    if (jid && aboutConversation.includes(notificationType)) {
      return () => {
        // Whoever looks something up for their answer finds it where it was.
        if (!this.answer()) this.close();
        this.openConversation(jid, !!chatInfo?.groupChat);
      };
    }
    return readable.includes(notificationType) ? () => this.readOn() : undefined;
  });

  protected say(line: NotificationText = {}): string {
    return lineText(this.texts, line);
  }

  protected time(timestamp: number): string {
    return new Intl.DateTimeFormat(this.texts.getUsedLocale(), { timeStyle: 'short' }).format(timestamp);
  }

  protected press(index: number): void {
    const { id, buttons } = this.notification();
    this.service.triggerButtonByIndex(id, index);
    if (buttons[index]?.closeOnClick !== false) this.done.emit();
  }

  protected markRead(): void {
    this.read(...this.shown().flatMap(({ chatInfo }) => chatInfo ?? []));
  }

  protected close(): void {
    this.remove();
    this.done.emit();
  }

  protected remove(): void {
    for (const { id } of [...this.earlier(), this.notification()]) this.service.remove(id);
  }

  private readOn(): void {
    const notification = this.notification();
    const { elementRef } = this.app;
    void this.app.openAssociatePopup(elementRef, notification.id, notificationViewerApp, { notification });
  }
}
