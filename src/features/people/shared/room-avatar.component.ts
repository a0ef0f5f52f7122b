import { Component, computed, inject, input } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { RoomService } from '#features/chat/contract/rooms';
import { latestOf } from '#ui/frame/contract/signals';
import { AvatarPictureComponent } from '#ui/widgets/avatar';

/** The picture of a chat room, if it has one. */
@Component({
  selector: 'room-avatar',
  imports: [AvatarPictureComponent],
  host: { style: 'display: contents' },
  template: `<ui-avatar icon="room" [image]="image()" [size]="size()" />`,
})
export class RoomAvatarComponent {
  readonly jid = input.required<string>();
  readonly size = input<'s' | 'm' | 'l' | 'xl'>();

  private readonly api = inject(ApiClientService);
  private readonly rooms = inject(RoomService);
  private readonly room = latestOf(() => this.rooms.observeChatRoomPresence(0, this.jid()));
  protected readonly image = computed(() => {
    const id = this.room()?.chatRoomInfo.avatarAttachmentId;
    return id ? this.api.getAttachmentDownloadUrl(id) : undefined;
  });
}
