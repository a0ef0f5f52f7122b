import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { RoomService } from '#features/chat/contract/rooms';
import { popupForJid } from '#features/people/contract/apps';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { RoomAvatarComponent } from '#features/people/shared/room-avatar.component';
import { JidHelper } from '#foundation/contract/jids';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineOpenService } from '../contract/open';

/** Where little has been written in a room yet: what the room is for, whose it is, and who else is there. */
@Component({
  selector: 'room-introduction',
  imports: [AvatarComponent, RoomAvatarComponent, PopupAnchorDirective, TranslatePipe],
  host: { class: 'empty' },
  template: `
    <div class="line">
      <avatar avatarSize="XLarge" [jid]="user()?.userChatId" [name]="user()?.userDisplayName" />
      <room-avatar size="xl" [jid]="jid()" />
    </div>
    @if (roomPresence()?.joined) {
      <p>
        {{ 'welcome.room.info' | translate }}
        <button class="link" type="button" [clickPopup]="popup">{{ name() }}</button>
      </p>
    }
    @if (roomPresence()?.description; as description) {
      <p>{{ description }}</p>
    }
    @if (isOwn()) {
      <p class="muted">{{ 'welcome.room.own' | translate }}</p>
    } @else if (owner()) {
      <p class="muted">
        {{ 'welcome.room.owner' | translate }}
        <button class="link" type="button" (click)="openOwner()">{{ ownerInfo()?.displayName || owner() }}</button>
      </p>
    }
    @if (roomPresence()?.joined) {
      <p class="muted">{{ members() | translate: count() }}</p>
    }
  `,
})
export class RoomIntroductionComponent {
  readonly jid = input.required<string>();

  private readonly rooms = inject(RoomService);
  private readonly avatars = inject(AvatarInfoService);
  private readonly timelines = inject(TimelineOpenService);
  protected readonly user = dataEventToSignal(inject(LoginService).user);

  protected readonly roomPresence = latestOf(() => this.rooms.observeChatRoomPresence(0, this.jid()));
  private readonly roomInfo = latestOf(() => this.rooms.observeChatRoomMemberList(0, this.jid()));
  protected readonly name = computed(() => this.roomPresence()?.name || JidHelper.getAccount(this.jid()));
  protected readonly owner = computed(() => this.roomPresence()?.chatRoomInfo.ownerUsers?.[0]);
  protected readonly isOwn = computed(() =>
    this.roomPresence()?.chatRoomInfo.ownerUsers?.some((jid) =>
      JidHelper.bareJidEquals(jid, this.user()?.userChatId),
    ),
  );
  protected readonly ownerInfo = latestOf(() =>
    this.owner() ? this.avatars.observeAvatarInfo(undefined, this.owner(), { timeoutMsecs: 0 }) : undefined,
  );
  protected readonly count = computed(() => this.roomInfo()?.joinedUserPresences.length ?? 0);
  protected readonly members = computed(() => {
    if (!this.roomPresence()?.chatRoomInfo.participantListAccess) return 'welcome.room.members.hidden';
    if (this.count() <= 1) return 'welcome.room.members.alone';
    return this.count() === 2 ? 'welcome.room.members.two' : 'welcome.room.members.many';
  });
  protected readonly popup = popupForJid(this.jid);

  protected openOwner(): void {
    void this.timelines.openForPersonJid(this.owner() ?? '');
  }
}
