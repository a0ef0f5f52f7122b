import { Component, computed, effect, inject } from '@angular/core';
import { startNewChatApp } from '../../chat/contract/new-chat';
import { RoomService } from '../../chat/contract/rooms';
import { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { SideBarContentDirective } from '../../shell/shared/side-bar-content';
import { KeyListDirective } from '../../widgets/key-list';
import { TranslatePipe } from '../../widgets/translate';
import { PresenceService } from '../contract/presence';
import { countUnreadMessages, loadingRecentChats, RecentChatsService } from '../contract/recents';
import { PresenceAppPersonComponent } from '../list/person-entry.component';
import { RoomRowComponent } from '../rooms/room-row.component';
import { latestOf } from '../shared/latest-of';
import { RecentChatRowComponent } from './recent-chat-row.component';

/** The user's conversations, the latest first. A search also finds those that have not begun yet. */
@Component({
  selector: 'inbox-app',
  imports: [
    KeyListDirective,
    PresenceAppPersonComponent,
    RecentChatRowComponent,
    RoomRowComponent,
    SideBarContentDirective,
    TranslatePipe,
  ],
  template: `
    <div side-bar-content>
    <div ui-key-list>
      @for (entry of chats(); track entry.jid) {
        <recent-chat-row [entry]="entry" />
      }
      @for (person of persons(); track person.jid) {
        <presence-app-person [personPresence]="person" />
      }
      @for (room of rooms(); track room.jid) {
        <room-row [room]="room" />
      }
    </div>
    @if (!chats().length && !persons().length && !rooms().length) {
      <p class="empty muted" role="status">
        {{ (recents().loading ? 'generic.loading' : term() ? 'generic.noResults' : 'people.recents.none') | translate }}
      </p>
    }
    </div>
  `,
})
export class InboxComponent {
  private readonly app = inject(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly roomService = inject(RoomService);
  protected readonly recents = dataEventToSignal(inject(RecentChatsService).onRecentChats, {
    initialValue: loadingRecentChats,
  });

  protected readonly term = computed(() => this.app.searchTerm().trim());
  protected readonly chats = computed(() => {
    const term = this.term().toLocaleLowerCase();
    return this.recents().allChats.filter(({ name }) => name.toLocaleLowerCase().includes(term));
  });
  private readonly known = computed(() => new Set(this.chats().map(({ jid }) => jid)));
  private readonly foundPersons = latestOf(() =>
    this.term()
      ? this.presence.observePresenceList(0, { searchTerm: this.term(), routeFilter: 'None' })
      : undefined,
  );
  protected readonly persons = computed(
    () =>
      this.foundPersons()?.presences.filter(({ jid }) => jid && !this.known().has(jid.toLowerCase())) ?? [],
  );
  private readonly foundRooms = latestOf(() =>
    this.term() ? this.roomService.observePresenceList(0, this.term()) : undefined,
  );
  protected readonly rooms = computed(
    () => this.foundRooms()?.presences.filter(({ jid }) => !this.known().has(jid.toLowerCase())) ?? [],
  );

  constructor() {
    this.app.setTitle('app.inbox.chat', undefined, 'icon-chat');
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 200 }], stretchable: true });
    const unread = countUnreadMessages();
    effect(() => this.app.setAppNotificationInfo(false, unread()));
    this.app.setTitleFunctions({
      supportsSearch: true,
      create: () => void this.app.openAssociatePopup(this.app.elementRef, 'start-chat', startNewChatApp),
    });
  }
}
