import { Component, computed, inject, input, signal } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import { JidHelper } from '../../../foundation/contract/jids';
import { NotificationService } from '../../notifications/contract/notifications';
import { dataEventToSignal } from '../../shell/contract/signals';
import {
  ChatRoomInviteTimelineEntry,
  type IncomingChatInviteTimelineEntry,
} from '../../timeline/contract/entries';
import { TimelineOpenService } from '../../timeline/contract/open';
import { TranslatePipe } from '../../widgets/translate';
import { ChatService } from '../contract/chat';
import { senderJid } from '../contract/chat-message';

/** An invitation into a room, or somebody who would like to see the user's presence. */
@Component({
  selector: 'timeline-entry-chat-invite',
  imports: [TranslatePipe],
  template: `
    <p class="msg">{{ text().key | translate: text().name : text().reason }}</p>
    @if (joined(); as jid) {
      <button type="button" class="btn btn-s actions" (click)="openRoom(jid)">{{ 'chat.invite.openRoom' | translate }}</button>
    }
    @if (open()) {
      <div class="line actions">
        <button type="button" class="btn btn-solid btn-s" [disabled]="busy()" (click)="answer(true)">
          {{ (room() ? 'chat.invite.join' : 'chat.invite.accept') | translate }}
        </button>
        <button type="button" class="btn btn-s" [disabled]="busy()" (click)="answer(false)">
          {{ 'chat.invite.decline' | translate }}
        </button>
      </div>
    }
  `,
  styles: '.actions { margin-top: var(--space-1); }',
})
export class ChatInviteEntryComponent {
  readonly timelineEntry = input.required<ChatRoomInviteTimelineEntry | IncomingChatInviteTimelineEntry>();

  private readonly chat = inject(ChatService);
  private readonly login = inject(LoginService);
  private readonly opening = inject(TimelineOpenService);
  private readonly notifications = inject(NotificationService);
  private readonly rooms = dataEventToSignal(this.chat.onChatRooms);
  protected readonly busy = signal(false);
  private readonly declined = signal(false);

  protected readonly room = computed(() => {
    const entry = this.timelineEntry();
    return entry instanceof ChatRoomInviteTimelineEntry ? entry : undefined;
  });
  private readonly own = computed(() => {
    const message = this.room()?.message;
    return !!message && JidHelper.bareJidEquals(senderJid(message), this.login.user.value?.userChatId);
  });
  /** The room, where the user can go in without more ado. */
  protected readonly joined = computed(() => {
    const jid = this.room()?.content.chatRoomJid;
    return this.rooms()?.has(JidHelper.getBareJidLowerCase(jid)) ? jid : undefined;
  });
  protected readonly open = computed(() => {
    const invite = this.room()?.content;
    if (!invite) return !this.declined();
    return invite.inviteType !== 'Decline' && !this.own() && !this.joined() && !this.declined();
  });
  protected readonly text = computed(() => {
    const invite = this.room()?.content;
    if (!invite) return { key: 'chat.invite.presence', name: '', reason: '' };
    const { chatRoomJid, reason = '', inviteType } = invite;
    const name =
      this.rooms()?.get(JidHelper.getBareJidLowerCase(chatRoomJid))?.name ??
      JidHelper.getAccount(chatRoomJid);
    const kind = inviteType === 'Decline' ? 'declined' : this.own() ? 'sent' : 'room';
    return { key: `chat.invite.${kind}`, name, reason };
  });

  protected openRoom(jid: string): void {
    void this.opening.openForRoom(jid);
  }

  protected async answer(accept: boolean): Promise<void> {
    this.busy.set(true);
    try {
      const room = this.room();
      if (room) await this.answerRoom(room, accept);
      else await this.answerPerson(accept);
      this.declined.set(true);
      this.endNotification();
    } catch (error) {
      this.notifications.publishError(error);
    } finally {
      this.busy.set(false);
    }
  }

  /** It asks the same. */
  private endNotification(): void {
    const room = this.room()?.content.chatRoomJid;
    this.notifications.removeMatches(
      ({ notificationType, chatInfo }) =>
        notificationType === 'ChatRoomInvitation' && JidHelper.bareJidEquals(chatInfo?.roomJid, room),
    );
  }

  private async answerRoom({ content }: ChatRoomInviteTimelineEntry, accept: boolean): Promise<void> {
    const { chatRoomJid = '', inviterOriginalJid = '', password } = content;
    if (!accept) {
      await this.chat.declineInvite(chatRoomJid, inviterOriginalJid, '');
      return;
    }
    await this.chat.join(chatRoomJid, { autoJoin: true, password });
    await this.opening.openForRoom(chatRoomJid);
  }

  private async answerPerson(accept: boolean): Promise<void> {
    const { senderJid: jid = '' } = this.timelineEntry();
    await this.chat.sendSubscriptionEvent(jid, accept ? 'SubscribeConfirmation' : 'UnsubscribeConfirmation');
  }
}
