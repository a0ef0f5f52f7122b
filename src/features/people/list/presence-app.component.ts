import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { bindStored } from '#features/settings/shared/binding';
import { exampleFor, examplePerson } from '#features/tour/shared/examples';
import { toggled } from '#foundation/contract/helpers';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { isForFingers } from '#ui/frame/shared/density';
import { SideBarContentDirective } from '#ui/frame/shared/side-bar-content';
import { FoldComponent } from '#ui/widgets/fold';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { VirtualListComponent } from '#ui/widgets/virtual-list';
import { addBuddyApp, presenceMenuApp } from '../contract/apps';
import { hidesPersons, presenceFilters, searchOf } from '../contract/filter-settings';
import { groupNameOf } from '../contract/groups';
import { PresenceService } from '../contract/presence';
import { RecentChatsService } from '../contract/recents';
import { PeopleTabsComponent } from '../people-tabs.component';
import { RecentChatRowComponent } from '../recents/recent-chat-row.component';
import { OpenPersonService } from '../shared/open-person';
import { afterPause } from '../shared/search-as-typed';
import { WaitingRowsComponent } from '../waiting-rows.component';
import { PresenceGroupHeadComponent } from './group-head.component';
import { NoContactsComponent } from './no-contacts.component';
import { PresenceAppPersonComponent } from './presence-app-person.component';
import { PresenceAppRouteComponent } from './presence-app-route.component';
import { exampleRows, GroupRows, type PresenceRow, personRow, recentRows, rowHeights } from './presence-rows';

/** Closed at first, as it repeats what stands below. */
const recentsOpen: StoredSettingInfo<boolean> = {
  key: 'presence-recents-open',
  storeLocation: 'Local',
  defaultValue: false,
};

const closedGroups: StoredSettingInfo<readonly string[]> = {
  key: 'presence-closed-groups',
  storeLocation: 'Local',
  defaultValue: [],
  fromJson: (names) => (names as string[]).map(groupNameOf),
};

/** Everybody whom the user wants to see, by group. */
@Component({
  selector: 'presence-app',
  imports: [
    FoldComponent,
    KeyListDirective,
    KeyListItemDirective,
    NoContactsComponent,
    PeopleTabsComponent,
    PresenceAppPersonComponent,
    PresenceAppRouteComponent,
    PresenceGroupHeadComponent,
    RecentChatRowComponent,
    SideBarContentDirective,
    TranslatePipe,
    VirtualListComponent,
    WaitingRowsComponent,
  ],
  templateUrl: './presence-app.component.html',
})
export class PresenceAppComponent {
  protected readonly app = inject(AppRef);
  private readonly isForFingers = isForFingers();
  private readonly presence = inject(PresenceService);
  private readonly opening = inject(OpenPersonService);

  protected readonly filter = bindStored(presenceFilters.Sidebar);
  private readonly closed = bindStored(closedGroups);
  protected readonly recentsOpen = bindStored(recentsOpen);
  private readonly latest = dataEventToSignal(inject(RecentChatsService).onRecentChats);
  private readonly recents = computed(() => this.latest()?.personChats ?? []);
  private readonly canChat = inject(RightsService).hasRight('XmppSend');
  private readonly favourites = dataEventToSignal(this.presence.onFavorite);
  private readonly me = dataEventToSignal(this.presence.onOwnGlobalPersonPresence);
  private readonly example = exampleFor('general.presence', (translate) => ({
    name: translate('tour.group.header'),
    person: examplePerson(translate),
  }));
  private readonly groups = new GroupRows();
  private readonly menu = signal({ type: 'Sidebar' as const, filtered: false });

  protected readonly searched = afterPause(() => this.app.searchTerm().trim());
  protected readonly list = latestOf(() => {
    const searchTerm = this.searched();
    return this.presence.observePresenceList(0, searchTerm ? { searchTerm } : searchOf(this.filter.value()));
  });

  protected readonly rows = computed((): readonly PresenceRow[] => {
    const list = this.list();
    if (!list) return [];
    const heights = rowHeights(this.isForFingers());
    const showRecents = this.canChat && this.filter.value()?.showRecents && !this.searched();
    const recents = showRecents ? this.recents() : [];
    const example = this.example();
    const me = this.filter.value()?.showOwnPresence ? this.me() : undefined;
    // Whoever searches wants to see whom they have found.
    const closed = (!this.searched() && this.closed.value()) || [];
    return [
      ...(example ? exampleRows(example.name, example.person, heights) : []),
      ...(me ? [personRow(me, 'own', heights.entry)] : []),
      ...recentRows(recents, !!this.recentsOpen.value(), heights),
      ...this.groups.of(list, { closed, favourites: this.favourites() ?? [] }, heights),
    ];
  });

  constructor() {
    this.app.setTitle('generic.contacts', undefined, 'icon-persons');
    // Also in a low window, it can be opened beside a call.
    const height = computed(() => Math.min(200, this.app.viewPortInfo().windowHeight * 0.24));
    effect(() =>
      this.app.setLayoutingPreferences({
        ...untracked(this.app.layoutingPreferences),
        sizes: [{ width: 280, height: height() }],
        stretchable: true,
      }),
    );
    this.app.setTitleFunctions({
      supportsSearch: true,
      create: () => this.invite(),
    });
    this.app.setMenuInfo(presenceMenuApp, this.menu, { icon: 'Filter' });
    const unread = dataEventToSignal(inject(ChatService).onGlobalDirectUnreadMessageCount);
    effect(() =>
      this.app.setAppNotificationInfo(false, unread(), {
        onNotificationCountClicked: () => this.openUnread(),
      }),
    );
    effect(() => {
      const filtered = hidesPersons(this.filter.value());
      this.menu.update((menu) => ({ ...menu, filtered }));
    });
  }

  protected invite(): void {
    void this.app.openAssociatePopup(this.app.elementRef, 'invite', addBuddyApp);
  }

  private async openUnread(): Promise<void> {
    const chats = this.recents().filter(({ unread }) => unread > 0);
    for (const { jid } of chats) await this.opening.openPerson({ jid }, this.app);
  }

  protected toggleCollapse(name: string): void {
    if (this.searched()) return;
    void this.closed.set(toggled(this.closed.value() ?? [], name));
  }
}
