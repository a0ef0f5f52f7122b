import { Component, DestroyRef, Injector, inject } from '@angular/core';
import {
  ChatMessage,
  ChatMessageEmbed,
  ChatMessageTodo,
  ChatMessageUpdate,
  ChatMessageVote,
  ChatMessageVoteOption,
} from '../../../api/messages/chat-messages';
import { LogoutService } from '../../../host/contract/logout';
import { type OsNotification, OsNotificationService } from '../../../host/contract/os-notifications';
import { openDocumentation } from '../../documentation/contract/documentation-app';
import { AppRef, LayoutManager } from '../../shell/contract/layout';
import { ChatNotificationService } from '../contract/chat-notifications';
import { NotificationService } from '../contract/notifications';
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
    { name: 'Mention that is edited after 3 s', run: () => this.mention() },
    { name: 'Poll', run: () => this.message('What food?', { vote: poll }) },
    { name: 'To-do', run: () => this.message('/todo please do the thing', { todo: ChatMessageTodo.of({}) }) },
    { name: 'Warning that leads to the handbook', run: () => this.warnOfRights() },
    { name: 'Keep from logging out, or no more', run: () => this.toggleLogout() },
    { name: 'Progress of an update', run: () => this.toggleProgress() },
    { name: 'A whole update', run: () => this.updates.testStart() },
    { name: 'An update that can not be found', run: () => this.updates.testInfo() },
    { name: 'An update that fails', run: () => this.updates.testManualDownload() },
    { name: 'New headset', run: () => this.publish('NewHeadset') },
    { name: 'Sound needs a click', run: () => this.publish('UserInteraction') },
    { name: 'System', run: () => this.publishInSystem({}) },
    { name: 'System, with buttons', run: () => this.publishInSystem({ buttons: ['Yes', 'No'] }) },
    { name: 'System, for 5 s', run: () => this.publishInSystem({ expirationMs: 5000 }) },
  ];
  private readonly updates = new FakeAutoUpdateService();
  private progress?: { readonly id: string; readonly timer: ReturnType<typeof setInterval> };

  private allowLogout?: () => void;

  constructor() {
    inject(AppRef, { optional: true })?.setTitle('Notifications', undefined, 'icon-bell');
    const updateNotifications = new UpdateNotifications({
      updates: this.updates,
      notifications: this.notifications,
      config: () => undefined,
      mayTellNow: async () => true,
      downloadInstaller: () => {},
    });
    inject(DestroyRef).onDestroy(() => {
      if (this.progress) this.toggleProgress();
      updateNotifications.destroy();
      this.updates.destroy();
      this.allowLogout?.();
    });
  }

  private publish(type: 'NewHeadset' | 'UserInteraction'): void {
    this.notifications.publishNotification({ type, lines: [{ msg: type }], expiresAfterDisplayedMs: 25_000 });
  }

  private publishInSystem(more: Partial<OsNotification>): void {
    const service = this.injector.get(OsNotificationService);
    void service.openNotification({
      id: 'sample',
      title: 'Test',
      body: JSON.stringify(more),
      silent: true,
      ...more,
    });
  }

  private toggleProgress(): void {
    if (this.progress) {
      clearInterval(this.progress.timer);
      this.notifications.remove(this.progress.id);
      this.progress = undefined;
      return;
    }
    let percent = 0;
    const notification = () =>
      ({ type: 'AutoUpdateProgress', lines: [{ key: 'host.updateProgress', args: percent }] }) as const;
    const id = this.notifications.publishNotification(notification());
    const timer = setInterval(() => {
      percent = (percent + 1) % 101;
      this.notifications.publishChange(id, notification());
    }, 100);
    this.progress = { id, timer };
  }

  /** The server sends the name of whom a message mentions after the message. */
  private mention(): void {
    const stableId = crypto.randomUUID();
    const mentioned = '@lena.hartmann@orvane.example';
    const text = `How are you doing, ${mentioned}`;
    this.chat.publishChatMessage(ChatMessage.of({ stableId, text }), this.source());
    const embed = ChatMessageEmbed.of({
      trustedUrl: true,
      chatMessageEmbedType: 'UserMention',
      contentFragment: mentioned,
      extractedFragment: mentioned,
      title: '@Lena Hartmann',
    });
    const update = ChatMessageUpdate.of({ stableId, plainText: text, chatMessageEmbeds: [embed] });
    setTimeout(() => this.chat.publishChatMessageUpdate(update), 3000);
  }

  private get chat(): ChatNotificationService {
    return this.injector.get(ChatNotificationService);
  }

  /** What the desktop application says where the system keeps it from hearing its keys. */
  private warnOfRights(): void {
    const layout = this.injector.get(LayoutManager);
    const run = () => void openDocumentation(layout, 'installation-guide-mac', 'hotkey');
    this.notifications.publishWarn(
      [{ msg: 'The system does not allow accessibility features.' }],
      [{ messageKey: 'app.documentation', run }],
    );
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
