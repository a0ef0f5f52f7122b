import { afterRenderEffect, Component, computed, inject, signal } from '@angular/core';
import { RouteClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/messages/data-access';
import { GroupRoute, PersonRoute } from '#api/messages/routes';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { firstValueFrom } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TabDirective, TabPanelDirective, TabsDirective } from '#ui/widgets/tabs';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChooseGroupsComponent } from '../choose-groups.component';
import { newGroupApp } from '../contract/apps';
import { presenceFilters } from '../contract/filter-settings';
import { PresenceService } from '../contract/presence';
import { AvatarComponent } from '../shared/avatar.component';
import { injectFailedLater } from '../shared/failed-later';
import { findPeople } from '../shared/find-people';
import { OpenPersonService } from '../shared/open-person';
import { searchAsTyped } from '../shared/search-as-typed';
import { injectUpdateRouteBuddy } from '../update-route-buddy';

type Tab = 'contact' | 'route' | 'room';

/** Somebody or something that was found. */
interface Found {
  readonly personId?: number;
  readonly name: string;
  readonly detail?: string;
  readonly icon?: string;
  readonly jid?: string;
  readonly routeId?: number;
  readonly isRoom?: boolean;
}

const mostResults = 20;

/** Adds a colleague or a line to the presence list, or leads into a room. */
@Component({
  selector: 'add-buddy',
  imports: [
    AvatarPictureComponent,
    ChooseGroupsComponent,
    KeyListDirective,
    KeyListItemDirective,
    AvatarComponent,
    GenericSearchComponent,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
    TranslatePipe,
  ],
  templateUrl: './add-buddy.component.html',
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }
    .found { max-height: 18rem; overflow: auto; }
  `,
})
export class AddBuddyComponent implements AppHooks {
  protected readonly app = inject(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly updateRouteBuddy = injectUpdateRouteBuddy();
  private readonly filters = Object.values(presenceFilters).map((filter) => injectSetting(filter));
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly failedLater = injectFailedLater();
  private readonly opening = inject(OpenPersonService);
  private readonly list = dataEventToSignal(inject(PresenceService).onPresenceContactList);

  /** People are asked by chat. */
  private readonly canChat = inject(RightsService).hasRight('XmppSend');
  private readonly hasRooms = inject(RightsService).hasRight('ReadOwnChatRooms');
  protected readonly tabs: readonly Tab[] = this.canChat
    ? ['contact', 'route', ...(this.hasRooms ? (['room'] as const) : [])]
    : ['route'];
  protected readonly tab = signal(this.tabs[0]!);
  protected readonly term = signal('');
  protected readonly chosen = signal<Found | undefined>(undefined);
  protected readonly groups = signal<readonly string[]>([]);
  protected readonly request = injectRequest();
  private readonly keyboard = inject(WindowKeyboard);
  protected readonly result = signal<'Success' | 'Failure' | undefined>(undefined);
  /** What comes of it. */
  protected readonly outcome = signal('');

  protected readonly found = searchAsTyped(
    () => ({ tab: this.tab(), term: this.term().trim() }),
    ({ tab, term }) => this.search(tab, term),
  );
  /** Whoever is in the list already, or was asked, is not offered again. */
  protected readonly offered = computed(() => {
    const { contacts = [], routes = [] } = this.list() ?? {};
    const known = (found: Found) =>
      this.opening.isMe(found) ||
      (found.routeId
        ? routes.some(({ routeId, visible }) => visible && routeId === found.routeId)
        : contacts.some(
            ({ jid, pendingOut, visible }) =>
              (visible || pendingOut) && JidHelper.bareJidEquals(jid, found.jid),
          ));
    const found = this.found.items();
    return this.tab() === 'room' ? found : found.filter((one) => !known(one));
  });

  constructor() {
    this.app.setTitle('app.presence.buddy.add', undefined, 'icon-persons');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }], forcePopupFullscreen: true });
    // What had the keyboard goes with each step.
    afterRenderEffect(() => {
      this.chosen();
      this.focus();
    });
  }

  focus(): void {
    this.keyboard.give(this.app.elementRef.nativeElement.querySelector('input'));
  }

  protected choose(found: Found): void {
    if (found.isRoom) {
      void this.timelines.openForRoom(found.jid!);
      this.app.close();
    } else {
      this.result.set(undefined);
      this.chosen.set(found);
    }
  }

  /** The title of a small list has room for one button that adds something. */
  protected addGroup(): void {
    void this.app.layoutManager.openPopup(undefined, 'group', newGroupApp);
    this.app.close();
  }

  protected async sendInvite(event: Event, nickName: string): Promise<void> {
    event.preventDefault();
    const { jid, routeId, name } = this.chosen() ?? {};
    const sent = await this.request.run(
      () =>
        routeId
          ? this.addRoute(routeId, nickName)
          : this.chat.sendSubscriptionEvent(jid!, 'SubscribeRequest', nickName || undefined, this.groups()),
      (error) => this.failedLater(error, { key: 'app.presence.invite.failed', args: name }),
    );
    this.outcome.set(routeId ? 'people.line.added' : 'people.invite.sent');
    this.result.set(sent ? 'Success' : 'Failure');
    if (!sent) return;
    this.chosen.set(undefined);
    this.term.set('');
  }

  private async addRoute(routeId: number, name: string): Promise<void> {
    const groups = this.groups();
    await this.updateRouteBuddy({
      routeId,
      updateVisible: true,
      newVisible: true,
      updateDisplayName: !!name,
      newDisplayName: name || undefined,
      updateGroups: groups.length > 0,
      newGroups: [...groups],
    });
    // Usually, the lists show only the user's own lines.
    const allLines = { routePresenceFilter: 'All', routeOnlineFilter: 'All' } as const;
    await Promise.all(this.filters.map((filter) => filter.update((stored) => ({ ...stored, ...allLines }))));
  }

  private async search(tab: Tab, searchQuery: string): Promise<Found[]> {
    if (tab === 'room') {
      const { presences } = await firstValueFrom(
        this.rooms.observePresenceList(60_000, searchQuery, mostResults),
      );
      return presences.map(({ jid, name }) => ({ jid, name, icon: 'room', isRoom: true }));
    }
    if (tab === 'route') {
      const query = DaoQueryRequest.of({ searchQuery, maxResults: mostResults, fieldList: ['ApiList'] });
      const { full = [] } = await new RouteClientService(this.api).query(query);
      return full.flatMap((route) =>
        (route instanceof GroupRoute || route instanceof PersonRoute) && route.displayInFrontend
          ? {
              routeId: route.id,
              personId: route instanceof PersonRoute ? route.personId : undefined,
              name: route.name ?? '',
              detail: route.internalNumber,
              icon: route instanceof PersonRoute ? 'route' : 'headset',
            }
          : [],
      );
    }
    const people = await findPeople(this.api, searchQuery);
    // Whoever is not among the contacts can still be reached by the address.
    return people.length || !JidHelper.isValidBareJid(searchQuery)
      ? people
      : [{ jid: searchQuery, name: searchQuery }];
  }
}
