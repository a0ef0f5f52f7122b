import { Component, computed, effect, inject, signal } from '@angular/core';
import { CallClientService } from '#api/clients/functions';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import { startNewChatApp } from '#features/chat/contract/new-chat';
import { RoomService } from '#features/chat/contract/rooms';
import { wayOfCall } from '#features/timeline/shared/describe-call';
import { filterList } from '#foundation/contract/helpers';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { isForFingers } from '#ui/frame/shared/density';
import { SideBarContentDirective } from '#ui/frame/shared/side-bar-content';
import { keepPlaces } from '#ui/widgets/aim';
import { FoldComponent } from '#ui/widgets/fold';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { VirtualListComponent } from '#ui/widgets/virtual-list';
import type { InboxAppSettings } from '../contract/apps';
import { PresenceService } from '../contract/presence';
import { countUnreadMessages, loadingRecentChats, RecentChatsService } from '../contract/recents';
import { PresenceAppPersonComponent } from '../list/presence-app-person.component';
import { type PersonRow, personRow, type RecentRow, recentRow, rowHeights } from '../list/presence-rows';
import { observeRecentCalls } from '../recent-calls';
import { type RoomRow, RoomRowComponent, roomRow } from '../rooms/room-row.component';
import { afterPause } from '../shared/search-as-typed';
import { RecentCallRowComponent } from './recent-call-row.component';
import { RecentChatRowComponent } from './recent-chat-row.component';

/** The user's conversations and calls, the latest first. A search also finds conversations that have not begun yet. */
@Component({
  selector: 'inbox-app',
  imports: [
    FoldComponent,
    KeyListDirective,
    KeyListItemDirective,
    PresenceAppPersonComponent,
    RecentCallRowComponent,
    RecentChatRowComponent,
    RoomRowComponent,
    SideBarContentDirective,
    TranslatePipe,
    VirtualListComponent,
  ],
  templateUrl: './inbox.component.html',
})
export class InboxComponent {
  protected readonly app = inject<AppRef<InboxAppSettings>>(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly roomService = inject(RoomService);
  private readonly callClient = new CallClientService(inject(ApiClientService));

  /** Without a wish for one of them, it shows both. */
  private readonly wish = this.app.appSettings();
  protected readonly showsChats = !!this.wish.chat || !this.wish.calls;
  protected readonly showsCalls = !!this.wish.calls || !this.wish.chat;
  protected readonly showsBoth = this.showsChats && this.showsCalls;

  protected readonly recents = dataEventToSignal(inject(RecentChatsService).onRecentChats, {
    initialValue: loadingRecentChats,
  });
  protected readonly term = afterPause(() => this.app.searchTerm().trim());
  private readonly chats = computed(
    () => filterList(this.recents().allChats, this.term(), [({ name }) => [name]]).filteredList,
  );
  private readonly known = computed(() => new Set(this.chats().map(({ jid }) => jid)));
  private readonly foundPersons = latestOf(() =>
    this.term()
      ? this.presence.observePresenceList(0, { searchTerm: this.term(), routeFilter: 'None' })
      : undefined,
  );
  private readonly persons = computed(
    () =>
      this.foundPersons()?.presences.filter(({ jid }) => jid && !this.known().has(jid.toLowerCase())) ?? [],
  );
  private readonly foundRooms = latestOf(() =>
    this.term() ? this.roomService.observePresenceList(0, this.term()) : undefined,
  );
  private readonly rooms = computed(
    () => this.foundRooms()?.presences.filter(({ jid }) => !this.known().has(jid.toLowerCase())) ?? [],
  );

  private readonly isForFingers = isForFingers();
  protected readonly rows = computed((): readonly (RecentRow | PersonRow | RoomRow)[] => {
    const heights = rowHeights(this.isForFingers());
    return [
      ...this.chats().map((entry) => recentRow(entry, heights)),
      ...this.persons().map((person) => personRow(person, 'found', heights.entry)),
      ...this.rooms().map((room) => roomRow(room, 'found', heights)),
    ];
  });

  private readonly allCalls = latestOf(() =>
    this.showsCalls
      ? observeRecentCalls(this.callClient, 'Mine').pipe(askAgain(() => this.callsFailed.set(true)))
      : undefined,
  );
  protected readonly callsOpen = signal(true);
  private readonly callsFailed = signal(false);
  /** What stands in place of calls. */
  protected readonly callsNote = computed(() => {
    if (!this.allCalls()) return this.callsFailed() ? 'timeline.source.failed.calls' : 'generic.loading';
    return this.term() ? 'generic.noResults' : 'people.calls.none';
  });
  protected readonly calls = keepPlaces(
    () =>
      filterList(this.allCalls() ?? [], this.term(), [
        (call) =>
          wayOfCall(call).flatMap(({ displayName = '', internalNumber = '', externalNumber = '' }) => [
            displayName,
            internalNumber,
            externalNumber,
          ]),
      ]).filteredList,
    ({ id }) => id,
  );

  constructor() {
    const [title, icon] = this.showsBoth
      ? ['app.inbox', 'icon-inbox']
      : this.showsChats
        ? ['app.inbox.chat', 'icon-chat']
        : ['app.inbox.calls', 'icon-phone'];
    this.app.setTitle(title, undefined, icon);
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 200 }], stretchable: true });
    const unread = countUnreadMessages();
    if (this.showsChats) effect(() => this.app.setAppNotificationInfo(false, unread()));
    this.app.setTitleFunctions({
      supportsSearch: true,
      create: this.showsCalls
        ? undefined
        : () => void this.app.openAssociatePopup(this.app.elementRef, 'start-chat', startNewChatApp),
    });
  }
}
