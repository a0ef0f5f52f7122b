import { Component, input } from '@angular/core';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForJid, roomInviteApp } from '../contract/apps';
import { injectLeaveRoom } from './leave-room';

/** Brings others into a room, shows what there is to know of it, and leads out. */
@Component({
  selector: 'room-bar',
  imports: [PopupAnchorDirective, TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (room().joined && room().chatRoomInfo.inviteAccess) {
      <button class="btn btn-s" type="button" [clickPopup]="invitation">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'people.room.invite' | translate }}
      </button>
    }
    <button class="btn btn-s btn-quiet" type="button" [clickPopup]="popup">{{ 'app.room.popup' | translate }}</button>
    @if (room().joined) {
      <button
        class="btn btn-s btn-quiet push"
        type="button"
        [text-tooltip]="'app.room.participant.leave.tooltip' | translate"
        (click)="leaveRoom(room().jid, room().name)"
      >
        {{ 'room.leave' | translate }}
      </button>
    }
  `,
})
export class RoomBarComponent {
  readonly room = input.required<ChatRoomPresence>();

  protected readonly leaveRoom = injectLeaveRoom();
  protected readonly popup = popupForJid(() => this.room().jid);
  protected readonly invitation = {
    info: () => ({ type: roomInviteApp, settings: { roomJid: this.room().jid } }),
  };
}
