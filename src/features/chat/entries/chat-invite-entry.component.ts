import { Component, computed, inject, input, signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import {
  ChatRoomInviteTimelineEntry,
  type IncomingChatInviteTimelineEntry,
} from '#features/timeline/contract/entries';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DateHelper } from '#foundation/contract/dates';
import { JidHelper } from '#foundation/contract/jids';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import { senderJid } from '../contract/chat-message';
import { acceptContact } from '../shared/accept-contact';
import { joinErrorOf } from '../shared/join-error';
import { NamesPipe } from '../shared/names.pipe';

/** An invitation into a room, or somebody who would like to see the user's presence. */
@Component({
  selector: 'timeline-entry-chat-invite',
  imports: [NamesPipe, TranslatePipe],
  host: { class: 'entry tone-accent' },
  template: `
    <span class="entry-icon" aria-hidden="true"><i [class]="'icon ' + (room() ? 'icon-room' : 'icon-person')"></i></span>
    <div>
      @if (from(); as jid) { <b>{{ [jid] | names }}</b> }
      <p>{{ text().key | translate: text().name : text().reason }}</p>
    </div>
    <time>{{ time() }}</time>
    @if (open()) {
      <div class="entry-more line">
        <button type="button" class="btn btn-solid btn-s" [disabled]="request.running()" (click)="accept(true)">
          {{ (room() ? 'chat.invite.join' : 'chat.invite.accept') | translate }}
        </button>
        <button type="button" class="btn btn-s" [disabled]="request.running()" (click)="accept(false)">
          {{ 'chat.invite.decline' | translate }}
        </button>
      </div>
    } @else if (joined(); as jid) {
      <div class="entry-more">
        <button type="button" class="btn btn-s" (click)="openRoomTimeline(jid)">{{ 'chat.invite.openRoom' | translate }}</button>
      </div>
    }
  `,
})
export class TimelineEntryChatRoomInviteComponent {
  readonly timelineEntry = input.required<ChatRoomInviteTimelineEntry | IncomingChatInviteTimelineEntry>();

  private readonly chat = inject(ChatService);
  private readonly login = inject(LoginService);
  private readonly opening = inject(TimelineOpenService);
  private readonly notifications = inject(NotificationService);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly rooms = dataEventToSignal(this.chat.onChatRooms);
  protected readonly request = injectRequest();
  private readonly declined = signal(false);

  protected readonly room = computed(() => {
    const entry = this.timelineEntry();
    return entry instanceof ChatRoomInviteTimelineEntry ? entry : undefined;
  });
  private readonly own = computed(() => {
    const message = this.room()?.message;
    return !!message && JidHelper.bareJidEquals(senderJid(message), this.login.user.value?.userChatId);
  });
  protected readonly from = computed(() => (this.own() ? undefined : this.timelineEntry().senderJid));
  /** The room, where the user can go in without more ado. */
  protected readonly joined = computed(() => {
    const jid = this.room()?.content.chatRoomJid;
    return this.rooms()?.has(JidHelper.getBareJidLowerCase(jid)) ? jid : undefined;
  });
  protected readonly open = computed(() => {
    const room = this.room();
    if (!room) return !this.declined();
    const isOpen = room.content.inviteType !== 'Decline' && !room.isOver;
    return isOpen && !this.own() && !this.joined() && !this.declined();
  });
  protected readonly text = computed(() => {
    const invite = this.room()?.content;
    if (!invite) return { key: 'chat.invite.presence', name: '', reason: '' };
    const { chatRoomJid, reason = '', inviteType } = invite;
    const name =
      this.rooms()?.get(JidHelper.getBareJidLowerCase(chatRoomJid))?.name ??
      JidHelper.getAccount(chatRoomJid);
    const key =
      inviteType === 'Decline'
        ? 'chat.invite.declined'
        : `timeline.chatRoom.invite.${this.own() ? 'send' : 'title'}`;
    return { key, name, reason };
  });

  protected readonly time = computed(() => DateHelper.formatTime(this.timelineEntry().date));

  protected openRoomTimeline(jid: string): void {
    void this.opening.openForRoom(jid);
  }

  protected async accept(accepted: boolean): Promise<void> {
    const room = this.room();
    const answer = () => (room ? this.answerRoom(room, accepted) : this.answerPerson(accepted));
    let asksFirst = false;
    const tellWhy = (error: unknown) => {
      const { key, details, reason } = joinErrorOf(error);
      asksFirst = reason === 'passwordRequired';
      if (asksFirst) {
        // Its conversation asks for it.
        this.openRoomTimeline(room!.content.chatRoomJid!);
        this.endNotification();
      } else this.notifications.publishError(undefined, { key, args: [this.text().name, details] });
    };
    const answered = this.request.run(answer, accepted && room ? tellWhy : undefined);
    // Whoever types at once writes to the room, or its password.
    if (accepted && room) this.keyboard.waitFor(answered.then((joined) => joined || asksFirst));
    if (!(await answered)) return;
    this.declined.set(true);
    this.endNotification();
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
    if (accept) await acceptContact(this.chat, jid);
    else await this.chat.sendSubscriptionEvent(jid, 'UnsubscribeConfirmation');
  }
}
