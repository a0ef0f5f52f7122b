import { Component, Injector, inject } from '@angular/core';
import { ChatMessage } from '../../../api/messages/chat-messages';
import { ChatNotificationService } from '../contract/chat-notifications';
import { NotificationService } from '../contract/notifications';
import { publishMfa } from '../shared/questions';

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
export class NotificationSamplesComponent {
  private readonly notifications = inject(NotificationService);
  private readonly injector = inject(Injector);

  protected readonly samples = [
    { name: 'Message', run: () => this.message('Wollen wir um 14 Uhr kurz telefonieren?') },
    { name: 'Long message', run: () => this.message('Und noch etwas: '.repeat(40)) },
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
          () => {},
          () => {},
        ),
    },
  ];

  private get chat(): ChatNotificationService {
    return this.injector.get(ChatNotificationService);
  }

  private message(text: string): void {
    this.chat.publishChatMessage(ChatMessage.of({ stableId: crypto.randomUUID(), text }), this.source());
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
