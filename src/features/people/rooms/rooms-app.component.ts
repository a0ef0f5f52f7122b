import { Component, computed, effect, inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { bindStored, type SettingBinding } from '#features/settings/shared/binding';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { exampleFor, exampleRoom } from '#features/tour/shared/examples';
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
import { roomFormApp } from '../contract/apps';
import { RecentChatsService } from '../contract/recents';
import { type RecentRow, type Row, recentRow, rowHeights } from '../list/presence-rows';
import { PeopleTabsComponent } from '../people-tabs.component';
import { RecentChatRowComponent } from '../recents/recent-chat-row.component';
import { WaitingRowsComponent } from '../waiting-rows.component';
import { type RoomRow, RoomRowComponent, roomRow } from './room-row.component';

const collapsedGroups: StoredSettingInfo<readonly string[]> = {
  key: 'rooms-app-collapsed',
  storeLocation: 'Local',
  defaultValue: [],
};
const recentsOpen: StoredSettingInfo<boolean> = {
  key: 'rooms-app-show-recents',
  storeLocation: 'Local',
  defaultValue: true,
};
const allOpen: StoredSettingInfo<boolean> = {
  key: 'rooms-app-show-all',
  storeLocation: 'Local',
  defaultValue: true,
};

interface SectionRow extends Row<'section'> {
  readonly labelKey: string;
  readonly open: SettingBinding<boolean>;
}

interface GroupRow extends Row<'group'> {
  readonly name: string;
  readonly open: boolean;
}

type RoomsRow = SectionRow | GroupRow | RecentRow | RoomRow;

/** So few rooms are found at a glance. */
const fewRooms = 5;

/** The chat rooms: those with the latest messages, and all by their groups. */
@Component({
  selector: 'rooms-app',
  imports: [
    FoldComponent,
    KeyListDirective,
    KeyListItemDirective,
    PeopleTabsComponent,
    RecentChatRowComponent,
    RoomRowComponent,
    SideBarContentDirective,
    TranslatePipe,
    VirtualListComponent,
    WaitingRowsComponent,
  ],
  templateUrl: './rooms-app.component.html',
})
export class RoomsAppComponent {
  protected readonly app = inject(AppRef);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly collapsed = bindStored(collapsedGroups);
  protected readonly recentsOpen = bindStored(recentsOpen);
  protected readonly allOpen = bindStored(allOpen);
  private readonly unread = dataEventToSignal(inject(ChatService).onGlobalChatRoomUnreadMessageCount);
  private readonly latest = dataEventToSignal(inject(RecentChatsService).onRecentChats);
  private readonly chats = computed(() => this.latest()?.roomChats ?? []);

  protected readonly found = latestOf(() => this.rooms.observePresenceList(0, this.app.searchTerm().trim()));
  protected readonly recents = computed(() => {
    const isLong = (this.found()?.presences.length ?? 0) > fewRooms;
    return isLong && !this.app.searchTerm().trim() ? this.chats() : undefined;
  });
  protected readonly groups = computed(() => {
    const { groups = [], presences = [] } = this.found() ?? {};
    const collapsed = (!this.app.searchTerm().trim() && this.collapsed.value()) || [];
    const ungrouped = presences.filter(({ chatRoomInfo }) => !chatRoomInfo.categories?.length);
    const named = groups.map(({ name }) => ({
      name,
      rooms: presences.filter(({ chatRoomInfo }) => chatRoomInfo.categories?.includes(name)),
    }));
    const example = this.example();
    const all = [
      ...(example ? [example] : []),
      ...named,
      ...(ungrouped.length ? [{ name: '', rooms: ungrouped }] : []),
    ];
    return all.map((group) => {
      // Where nothing else is, nothing can be "others".
      const folds = !!group.name || all.length > 1;
      return { ...group, folds, open: !folds || !collapsed.includes(group.name) };
    });
  });

  private readonly isForFingers = isForFingers();
  protected readonly rows = computed((): readonly RoomsRow[] => {
    const recents = this.recents();
    const heights = rowHeights(this.isForFingers());
    const section = (labelKey: string, open: SettingBinding<boolean>) =>
      ({ kind: 'section', key: labelKey, height: heights.head, labelKey, open }) as const;
    const groups = this.groups().flatMap(({ name, open, folds, rooms }): RoomsRow[] => [
      ...(folds ? [{ kind: 'group', key: `group ${name}`, height: heights.head, name, open } as const] : []),
      ...(open ? rooms : []).map((room) => roomRow(room, name, heights)),
    ]);
    if (!recents) return groups;
    return [
      section('rooms.app.joined', this.recentsOpen),
      ...(this.recentsOpen.value() ? recents : []).map((entry) => recentRow(entry, heights)),
      section('rooms.app.all', this.allOpen),
      ...(this.allOpen.value() ? groups : []),
    ];
  });

  private readonly example = exampleFor('general.rooms', (translate) => ({
    name: translate('tour.rooms.category'),
    rooms: [exampleRoom(translate)],
  }));

  constructor() {
    this.app.setTitle('app.rooms', undefined, 'icon-room');
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 78 }], stretchable: true });
    this.app.setLayoutingImportance(400);
    const rights = inject(RightsService);
    const mayCreate = rights.hasRight('CreateChatRooms') && rights.hasRight('XmppSend');
    this.app.setTitleFunctions({
      supportsSearch: true,
      supportsMinimize: true,
      create: mayCreate
        ? () => void this.app.openAssociatePopup(this.app.elementRef, 'new-room', roomFormApp)
        : undefined,
    });
    effect(() =>
      this.app.setAppNotificationInfo(false, this.unread(), {
        onNotificationCountClicked: () => this.openUnread(),
      }),
    );
  }

  protected toggleCollapse(name: string): void {
    if (this.app.searchTerm().trim()) return;
    void this.collapsed.set(toggled(this.collapsed.value() ?? [], name));
  }

  private async openUnread(): Promise<void> {
    const unread = this.found()?.presences.filter(({ numberOfNotifications }) => numberOfNotifications > 0);
    for (const { jid } of unread ?? []) await this.timelines.openForRoom(jid);
  }
}
