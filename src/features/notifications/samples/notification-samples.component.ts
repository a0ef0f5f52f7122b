import { Component, DestroyRef, Injector, inject } from '@angular/core';
import {
  ChatMessage,
  ChatMessageTodo,
  ChatMessageVote,
  ChatMessageVoteOption,
} from '#api/messages/chat-messages';
import { LogoutService } from '#host/contract/logout';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ChatNotificationService } from '../contract/chat-notifications';
import { UpdateNotifications } from '../desktop/updates';
import { publishMfa } from '../shared/questions';
import { FakeAutoUpdateService } from './fake-auto-update';

const poll = ChatMessageVote.of({
  multiselect: true,
  options: ['yes', 'no'].map((text) => ChatMessageVoteOption.of({ text })),
});

/** For developers: says anything that the application may have to say. */
@Component({
  selector: 'notification-samples',
  host: { class: 'stack' },
  template: `
    @for (sample of samples; track sample.name) {
      <button class="btn" type="button" (click)="sample.run()">{{ sample.name }}</button>
    }
  `,
  styles: ':host { padding: var(--space-4); align-items: start; display: flex; flex-direction: column; }',
})
export class NotificationTestAppComponent {
  private readonly notifications = inject(NotificationService);
  private readonly injector = inject(Injector);

  protected readonly samples = [
    { name: 'Message', run: () => this.message('Wollen wir um 14 Uhr kurz telefonieren?') },
    { name: 'Online', run: () => this.chat.publishOnlineNotification('online', this.source()) },
    { name: 'Invitation', run: () => this.chat.publishChatBuddyInvitation(this.source()) },
    { name: 'Error', run: () => this.notifications.publishError('reason '.repeat(90), { msg: 'Failed' }) },
    { name: 'Warning', run: () => this.notifications.publishWarn([{ msg: 'Watch out' }, { msg: 'Now' }]) },
    { name: 'Information', run: () => this.notifications.publishInfo([{ msg: 'Just so you know' }]) },
    {
      name: 'Login',
      run: () =>
        publishMfa(
          this.notifications,
          ['Berlin', 'Linux', 'Firefox'],
          async () => true,
          async () => true,
        ),
    },
    { name: 'Poll', run: () => this.message('What food?', { vote: poll }) },
    { name: 'To-do', run: () => this.message('/todo please do the thing', { todo: ChatMessageTodo.of({}) }) },
    { name: 'Keep from logging out, or no more', run: () => this.toggleLogout() },
    { name: 'A whole update', run: () => this.updates.testStart() },
    { name: 'An update that can not be found', run: () => this.updates.testInfo() },
    { name: 'An update that fails', run: () => this.updates.testManualDownload() },
    { name: 'New headset', run: () => this.publish('NewHeadset') },
    { name: 'Sound needs a click', run: () => this.publish('UserInteraction') },
  ];
  private readonly updates = new FakeAutoUpdateService();

  private allowLogout?: () => void;

  constructor() {
    inject(AppRef, { optional: true })?.setTitle('Notifications', undefined, 'icon-bell');
    const updateNotifications = new UpdateNotifications({
      updates: this.updates,
      notifications: this.notifications,
      config: () => undefined,
      publishAutoUpdateNotificationNow: async () => true,
      downloadInstaller: () => {},
    });
    inject(DestroyRef).onDestroy(() => {
      updateNotifications.destroy();
      this.updates.destroy();
      this.allowLogout?.();
    });
  }

  private publish(type: 'NewHeadset' | 'UserInteraction'): void {
    this.notifications.publishNotification({ type, lines: [{ msg: type }], expiresAfterDisplayedMs: 25_000 });
  }

  private get chat(): ChatNotificationService {
    return this.injector.get(ChatNotificationService);
  }

  private toggleLogout(): void {
    const allow = this.allowLogout;
    this.allowLogout = allow ? undefined : this.injector.get(LogoutService).preventLogout('A test');
    allow?.();
  }

  private message(text: string, more: Partial<ChatMessage> = {}): void {
    const message = ChatMessage.of({ stableId: crypto.randomUUID(), text, ...more });
    this.chat.publishChatMessage(message, this.source());
  }

  private source() {
    const presenceDisplayName = 'Jonas Keller';
    return {
      timestamp: Date.now(),
      presenceJid: 'jonas.keller@orvane.example',
      presenceDisplayName,
      groupChat: false,
    };
  }
}
