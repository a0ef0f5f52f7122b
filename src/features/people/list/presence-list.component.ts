import { Component, computed, inject, signal } from '@angular/core';
import { bindStored } from '#features/settings/shared/binding';
import { PlatformInfo } from '#foundation/contract/client';
import { toggled } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { isForFingers } from '#ui/frame/shared/density';
import { StickyTopDirective } from '#ui/frame/shared/sticky-top';
import { FoldComponent } from '#ui/widgets/fold';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { VirtualListComponent } from '#ui/widgets/virtual-list';
import { addBuddyApp, newGroupApp, presenceMenuApp } from '../contract/apps';
import { type PresenceViewMode, presenceFilters, searchOf } from '../contract/filter-settings';
import { pendingGroup } from '../contract/groups';
import { PresenceService } from '../contract/presence';
import { presenceSignOf, routeSignOf } from '../shared/presence-sign';
import { describePresence, describeRoute } from '../shared/presence-text';
import { afterPause } from '../shared/search-as-typed';
import { WaitingRowsComponent } from '../waiting-rows.component';
import { moveToGroup } from './change-groups';
import { injectCompaniesOfLines } from './companies-of-lines';
import { EntryDetailsComponent } from './entry-details.component';
import { injectGroupActions } from './group-actions';
import { PresenceGroupHeadComponent } from './group-head.component';
import { NoContactsComponent } from './no-contacts.component';
import { PresenceAppPersonComponent } from './presence-app-person.component';
import { PresenceAppRouteComponent } from './presence-app-route.component';
import { GroupRows, type PersonRow, type PresenceRow, personRow, type RouteRow } from './presence-rows';

const log = getLogger('PresenceList');

type EntryRow = PersonRow | RouteRow;

/** Entries that stand side by side, all of one group. */
interface EntriesRow {
  readonly kind: 'entries';
  readonly key: string;
  readonly height: number;
  /** Empty for the user's own entry. */
  readonly group: string;
  readonly entries: readonly EntryRow[];
}

/** The user's own entry can be folded like a group; each open part of a table begins with the names of its columns. */
interface HeadRow {
  readonly kind: 'own' | 'columns';
  readonly key: string;
  readonly height: number;
  readonly open: boolean;
}

const headHeight = 2.5;

/** With an empty name for the user's own entry. */
const closedGroups: StoredSettingInfo<readonly string[]> = {
  key: 'presence-list-closed-groups',
  storeLocation: 'Local',
  defaultValue: [],
};

/** In rem. */
const sizes: Readonly<Record<PresenceViewMode, { readonly width: number; readonly height: number }>> = {
  Small: { width: 16, height: 3 },
  Cards: { width: 18, height: 4 },
  Details: { width: 20, height: 10 },
  Table: { width: Number.POSITIVE_INFINITY, height: 3 },
};

/** Everybody of the presence list with room for details; who is dragged onto a group joins it. */
@Component({
  selector: 'presence-list',
  imports: [
    EntryDetailsComponent,
    FoldComponent,
    KeyListDirective,
    KeyListItemDirective,
    NoContactsComponent,
    PresenceAppPersonComponent,
    PresenceAppRouteComponent,
    PresenceGroupHeadComponent,
    StickyTopDirective,
    TooltipDirective,
    TranslatePipe,
    VirtualListComponent,
    WaitingRowsComponent,
  ],
  templateUrl: './presence-list.component.html',
  styleUrl: './presence-list.component.css',
})
export class PresenceListComponent {
  protected readonly app = inject(AppRef);
  private readonly presence = inject(PresenceService);
  private readonly texts = inject(TranslateService);
  private readonly actions = injectGroupActions();
  private readonly notifications = inject(NotificationService);
  private readonly type = WindowHelper.inWindow('Presence') ? 'Window' : 'Center';
  protected readonly filter = bindStored(presenceFilters[this.type]);
  private readonly favourites = dataEventToSignal(this.presence.onFavorite);
  private readonly me = dataEventToSignal(this.presence.onOwnGlobalPersonPresence);
  private readonly groups = new GroupRows();
  private readonly closed = bindStored(closedGroups);
  /** What is being dragged, and from which group. */
  private dragged?: { readonly entry: EntryRow; readonly group: string };
  protected readonly dropGroup = signal<string | undefined>(undefined);

  protected readonly mode = computed(() => this.filter.value()?.viewMode ?? 'Cards');
  protected readonly searched = afterPause(() => this.app.searchTerm().trim());
  protected readonly list = latestOf(() => {
    const searchTerm = this.searched();
    return this.presence.observePresenceList(0, searchTerm ? { searchTerm } : searchOf(this.filter.value()));
  });

  private readonly companyOfLine = injectCompaniesOfLines(() =>
    ['Details', 'Table'].includes(this.mode())
      ? (this.list()?.routePresences ?? []).map(({ routeId }) => routeId)
      : [],
  );

  protected readonly columns = computed(() =>
    Math.max(1, Math.floor(this.app.visibleSize().width / 16 / sizes[this.mode()].width)),
  );
  private readonly isForFingers = isForFingers();
  protected readonly rows = computed(() => {
    const list = this.list();
    if (!list) return [];
    const height = sizes[this.mode()].height + (this.isForFingers() ? 1 : 0);
    const state = {
      closed: (!this.searched() && this.closed.value()) || [],
      favourites: this.favourites() ?? [],
    };
    const rows = [
      ...this.ownRows(height),
      ...this.groups.of(list, state, { entry: height, head: headHeight }),
    ];
    return inColumns(rows, this.columns(), this.mode() === 'Table');
  });

  constructor() {
    this.app.setTitle('app.presence.standalone', undefined, 'icon-persons');
    this.app.setTitleFunctions({
      supportsSearch: true,
      create: () => this.invite(),
    });
    this.app.setMenuInfo(presenceMenuApp, { type: this.type }, { icon: 'Filter' });
  }

  protected invite(anchor?: HTMLElement): void {
    void this.app.openAssociatePopup(anchor ?? this.app.elementRef, 'invite', addBuddyApp);
  }

  protected addGroup(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'group', newGroupApp);
  }

  protected companyOf(entry: EntryRow): string | undefined {
    return entry.kind === 'person'
      ? entry.person.vcard?.companyName
      : this.companyOfLine(entry.route.routeId);
  }

  /** What somebody is doing, or how a line stands, in the last column of the table. */
  protected statusOf(entry: EntryRow): string {
    const words =
      entry.kind === 'person'
        ? describePresence(entry.person, this.texts, this.me()?.personId)
        : describeRoute(entry.route, this.texts);
    const sign = entry.kind === 'person' ? presenceSignOf(entry.person) : routeSignOf(entry.route);
    return words || this.texts.getTranslation(`presence.${sign ?? 'offline'}`);
  }

  /** An empty name stands for the user's own entry. */
  protected toggle(name: string): void {
    if (name && this.searched()) return;
    void this.closed.set(toggled(this.closed.value() ?? [], name));
  }

  /** Neither the user's own entry nor those who ask to become a contact can join a group; a finger that moves scrolls. */
  protected canDrag(group: string): boolean {
    return !!group && group !== pendingGroup && !PlatformInfo.isTouch();
  }

  protected drag(entry: EntryRow, group: string): void {
    this.dragged = { entry, group };
  }

  protected over(event: DragEvent, group: string): void {
    if (!this.canDrag(group) || !this.dragged || this.dragged.group === group) return;
    event.preventDefault();
    this.dropGroup.set(group);
  }

  protected drop(event: DragEvent, to: string): void {
    const { dragged } = this;
    this.endDrag();
    if (!dragged || dragged.group === to) return;
    event.preventDefault();
    const { entry, group } = dragged;
    const member = entry.kind === 'person' ? entry.person : entry.route;
    moveToGroup(member, group, to, this.actions).catch((error: unknown) => {
      log.reason(`Move presence from group ${group} to ${to}`, error)();
      this.notifications.publishError(error, { key: 'people.group.failed' });
    });
  }

  protected endDrag(): void {
    this.dragged = undefined;
    this.dropGroup.set(undefined);
  }

  private ownRows(height: number): (HeadRow | PersonRow)[] {
    const me = this.filter.value()?.showOwnPresence ? this.me() : undefined;
    if (!me) return [];
    const open = !this.closed.value()?.includes('');
    const head = { kind: 'own', key: 'own', height: headHeight, open } as const;
    return open ? [head, personRow(me, 'own', height)] : [head];
  }
}

function inColumns(rows: readonly (PresenceRow | HeadRow)[], columns: number, isTable: boolean) {
  const packed: (Extract<PresenceRow, { kind: 'group' }> | EntriesRow | HeadRow)[] = [];
  let group = '';
  for (const row of rows) {
    const last = packed.at(-1);
    if (row.kind === 'group' || row.kind === 'own') {
      group = row.kind === 'group' ? row.name : '';
      packed.push(row);
      if (isTable && row.open)
        packed.push({ kind: 'columns', key: `columns of ${row.key}`, height: 2, open: true });
    } else if (row.kind !== 'person' && row.kind !== 'route') {
      // Only the list at the side has others.
    } else if (last?.kind === 'entries' && last.entries.length < columns) {
      packed[packed.length - 1] = { ...last, entries: [...last.entries, row] };
    } else packed.push({ kind: 'entries', key: row.key, height: row.height, group, entries: [row] });
  }
  return packed;
}
