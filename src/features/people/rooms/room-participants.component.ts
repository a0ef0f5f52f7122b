import { Component, computed, effect, inject } from '@angular/core';
import { RoomService } from '#features/chat/contract/rooms';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { SideBarContentDirective } from '#ui/frame/shared/side-bar-content';
import type { RoomPopupSettings } from '../contract/apps';
import { RoomBarComponent } from './room-bar.component';
import { RoomMembersComponent } from './room-members.component';

/** Who is in a room, beside what is said there. */
@Component({
  selector: 'room-participants',
  imports: [RoomBarComponent, RoomMembersComponent, SideBarContentDirective],
  template: `
    <div side-bar-content>
      @if (room(); as room) {
        <room-bar [room]="room" />
        @if (showsMembers()) {
          <room-members alone [roomJid]="roomJid" [searchTerm]="app.searchTerm()" />
        }
      }
    </div>
  `,
  styles: 'room-bar { padding: var(--space-2) var(--space-1) var(--space-3); }',
})
export class RoomParticipantsComponent {
  protected readonly app = inject<AppRef<RoomPopupSettings>>(AppRef);
  private readonly layout = inject(LayoutManager);
  private readonly rooms = inject(RoomService);
  protected readonly roomJid = this.app.appSettings().roomJid;
  protected readonly room = latestOf(() => this.rooms.observeChatRoomPresence(0, this.roomJid));

  /** Some rooms name them to few. */
  protected readonly showsMembers = computed(() => this.room()?.chatRoomInfo.participantListAccess ?? true);

  constructor() {
    this.app.setTitle('app.room-participants', undefined, 'icon-persons');
    effect(() => {
      this.app.setTitleFunctions({ supportsSearch: this.showsMembers() });
      const height = this.showsMembers() ? 150 : 50;
      this.app.setLayoutingPreferences({ sizes: [{ width: 280, height }], stretchable: this.showsMembers() });
    });
    this.remember();
  }

  /** They come back with the conversation, unless the user has closed them. */
  private remember(): void {
    const hidden = this.rooms.hideParticipantsFor;
    const keep = (isHidden: boolean) => {
      const jids = new Set(hidden.value);
      if (jids.has(this.roomJid) === isHidden) return;
      if (isHidden) jids.add(this.roomJid);
      else jids.delete(this.roomJid);
      void hidden.set(jids);
    };
    keep(false);
    this.app.onClose(() => {
      const { associateOf } = this.app;
      if (associateOf && this.layout.getAppRef(associateOf)) keep(true);
    });
  }
}
