import { Component, DestroyRef, Injector, inject } from '@angular/core';
import { ChatMessage, ChatMessageEmbed, ChatMessageUpdate } from '#api/messages/chat-messages';
import { openDocumentation } from '#features/documentation/contract/documentation-app';
import { ChatNotificationService } from '#features/notifications/contract/chat-notifications';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { PresenceService } from '#features/people/contract/presence';
import { type OsNotification, OsNotificationService } from '#host/contract/os-notifications';
import { LayoutManager } from '#ui/frame/contract/layout';
import { type NewNotification, NotificationService } from '#ui/frame/contract/notifications';

const longMessage =
  'Diese Meldung ist so lang, dass sie auch in einem breiten Fenster nicht mehr in eine einzige Zeile passt.';
const longSubMessage =
  'Darunter steht noch mehr Text, damit zu sehen ist, wie die Zeilen umbrechen, wo der Knopf bleibt und ob alles lesbar ist, auch neben einer zweiten Meldung.';

/** Notifications that take long, are long, or change while they are shown. */
@Component({
  selector: 'test-notifications',
  host: { class: 'line' },
  template: `
    @for (sample of samples; track sample.name) {
      <button class="btn" type="button" (click)="sample.run()">{{ sample.name }}</button>
    }
  `,
  styles: ':host { flex-wrap: wrap; }',
})
export class TestNotificationsComponent {
  private readonly notifications = inject(NotificationService);
  private readonly injector = inject(Injector);
  private progressTimer?: ReturnType<typeof setInterval>;

  protected readonly samples = [
    { name: 'Progress of an update', run: () => this.autoUpdateTestProgress() },
    { name: 'Warning', run: () => this.warnNotification() },
    { name: 'Long warning', run: () => this.triggerLongNotification() },
    { name: 'Warning that leads to the handbook', run: () => this.triggerAccessibility() },
    { name: 'Mention that is edited at once', run: () => this.triggerChatNotificationWithUpdate(0) },
    { name: 'Mention that is edited after 3 s', run: () => this.triggerChatNotificationWithUpdate(3000) },
    { name: 'System', run: () => this.testOsNotification({}) },
    {
      name: 'System, with a picture',
      run: async () => this.testOsNotification({ icon: await this.ownPicture() }),
    },
    { name: 'System, with buttons', run: () => this.testOsNotification({ buttons: ['Yes', 'No'] }) },
    { name: 'System, for 5 s', run: () => this.testOsNotification({ expirationMs: 5000 }) },
    { name: 'System, closed after 2 s', run: () => this.testOsNotification({}, 2000) },
  ];

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopProgress());
  }

  private autoUpdateTestProgress(): void {
    if (this.progressTimer) {
      this.stopProgress();
      return;
    }
    const notification = (percent: number): NewNotification => ({
      type: 'AutoUpdateProgress',
      lines: [{ key: 'host.updateProgress', args: percent }],
    });
    const id = this.notifications.publishNotification(notification(0));
    // It stands at the beginning for a while, as a real one does.
    let percent = -50;
    this.progressTimer = setInterval(() => {
      percent = percent < 100 ? percent + 1 : -50;
      if (percent > 0 || percent === -50) {
        this.notifications.publishChange(id, notification(Math.max(0, percent)));
      }
    }, 100);
  }

  private stopProgress(): void {
    clearInterval(this.progressTimer);
    this.progressTimer = undefined;
    this.notifications.removeMatches(({ notificationType }) => notificationType === 'AutoUpdateProgress');
  }

  private warnNotification(): void {
    this.notifications.publishWarn([{ msg: 'WARNING' }, { msg: Array(31).fill('subMessage').join(' ') }]);
  }

  private triggerLongNotification(): void {
    const buttons = [{ messageKey: 'generic.ok' }];
    this.notifications.publishWarn([{ msg: longMessage }, { msg: longSubMessage }], buttons);
  }

  /** What the desktop application says where the system keeps it from hearing its keys. */
  private triggerAccessibility(): void {
    const layout = this.injector.get(LayoutManager);
    const run = () => void openDocumentation(layout, 'installation-guide-mac', 'hotkey');
    this.notifications.publishWarn(
      [{ msg: 'The system does not allow accessibility features.' }],
      [{ messageKey: 'app.documentation', run }],
    );
  }

  /** The server sends the name of whom a message mentions after the message. */
  private triggerChatNotificationWithUpdate(delayMs: number): void {
    const chat = this.injector.get(ChatNotificationService);
    const stableId = `fakeStableId${Date.now()}`;
    const mentioned = '@lena.hartmann@orvane.example';
    const text = `How are you doing, ${mentioned}`;
    chat.publishChatMessage(ChatMessage.of({ stableId, text }), {
      timestamp: Date.now(),
      presenceJid: 'jonas.keller@orvane.example',
      presenceDisplayName: 'Jonas Keller',
      groupChat: false,
    });
    const embed = ChatMessageEmbed.of({
      trustedUrl: true,
      chatMessageEmbedType: 'UserMention',
      contentFragment: mentioned,
      extractedFragment: mentioned,
      title: '@Lena Hartmann',
    });
    const update = ChatMessageUpdate.of({ stableId, plainText: text, chatMessageEmbeds: [embed] });
    const publish = () => chat.publishChatMessageUpdate(update);
    if (delayMs) setTimeout(publish, delayMs);
    else publish();
  }

  private async testOsNotification(more: Partial<OsNotification>, closeAfterMs = 0): Promise<void> {
    const service = this.injector.get(OsNotificationService);
    const timeout = more.expirationMs ? ` timeout ${more.expirationMs}ms` : '';
    const closeAfter = closeAfterMs ? ` closeAfter ${closeAfterMs}ms` : '';
    const body = `Msg${timeout}${closeAfter}`;
    await service.openNotification({ id: 'none', title: 'Test', body, silent: true, ...more });
    if (closeAfterMs) setTimeout(() => service.closeNotification('none'), closeAfterMs);
  }

  private async ownPicture(): Promise<string> {
    const me = this.injector.get(PresenceService).onOwnGlobalPersonPresence.value;
    const avatar = await this.injector.get(AvatarInfoService).getAvatarInfo(me?.personId, me?.jid);
    return avatar?.avatarUrl ?? 'assets/base/general/images/appIcon_transparent_64.png';
  }
}
