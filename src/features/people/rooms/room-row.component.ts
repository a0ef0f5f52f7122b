import { Component, inject, input } from '@angular/core';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForJid } from '../contract/apps';
import { injectIsInCenter } from '../is-in-center';
import type { Row, RowHeights } from '../list/presence-rows';
import { RoomAvatarComponent } from '../shared/room-avatar.component';
import { RowPictureComponent } from '../shared/row-picture.component';
import { RoomStatusComponent } from './room-status.component';

export interface RoomRow extends Row<'room'> {
  readonly room: ChatRoomPresence;
}

export const roomRow = (room: ChatRoomPresence, section: string, { entry: height }: RowHeights): RoomRow => ({
  kind: 'room',
  key: `${section}_${room.jid}`,
  height,
  room,
});

/** A room in a list. */
@Component({
  selector: 'room-row',
  imports: [
    KeyListItemDirective,
    PopupAnchorDirective,
    RoomAvatarComponent,
    RoomStatusComponent,
    RowPictureComponent,
    TranslatePipe,
  ],
  template: `
    <div
      class="row"
      [class.is-unread]="room().numberOfNotifications > 0"
      [attr.aria-current]="isInCenter(room().jid, true) || null"
      [hoverPopup]="app.viewPortInfo().small ? undefined : popup"
    >
      <row-picture [popup]="popup"><room-avatar [jid]="room().jid" /></row-picture>
      <button type="button" ui-key-item class="row-main" (click)="open()">
        <span class="row-name" [title]="room().name">{{ room().name }}</span>
        @if (room().chatRoomInfo.subject || room().description; as about) {
          <small [title]="about">{{ about }}</small>
        }
      </button>
      <span class="row-end">
        <room-status [room]="room()" />
        @if (room().numberOfNotifications; as count) {
          <span class="count" [attr.aria-label]="'people.unread' | translate: count">{{ count }}</span>
        }
      </span>
    </div>
  `,
})
export class RoomRowComponent {
  readonly room = input.required<ChatRoomPresence>();

  protected readonly app = inject(AppRef);
  private readonly timelines = inject(TimelineOpenService);
  protected readonly isInCenter = injectIsInCenter();
  protected readonly popup = { ...popupForJid(() => this.room().jid), disableClick: true };

  protected async open(): Promise<void> {
    const opened = await this.timelines.openForRoom(this.room().jid);
    opened?.backToTarget.set(this.app);
  }
}
