import { Component, computed, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { createJoinExternal } from '#features/people/contract/apps';
import { PresenceService } from '#features/people/contract/presence';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { detailOf, fullNamesFirst, injectPeopleSearch } from '#features/people/shared/find-people';
import { RoomAvatarComponent } from '#features/people/shared/room-avatar.component';
import { createDefaultChatRoomInfo } from '#features/people/shared/room-defaults';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { filterList } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { keepPlaces } from '#ui/widgets/aim';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import type { StartNewChatSettings } from '../contract/new-chat';
import { ChatOutbox } from '../contract/outbox';
import { RoomService } from '../contract/rooms';
import { type NewChatAction, offeredActions } from './offered-actions';

interface Partner {
  readonly jid: string;
  readonly name: string;
  readonly detail?: string;
  readonly isRoom: boolean;
}

interface RecentChat extends Partner {
  readonly date: number;
  readonly texts: readonly string[];
}

/** Leads back to a conversation and to new ones, if wanted with a message from another one. */
@Component({
  selector: 'start-new-chat',
  imports: [
    KeyListDirective,
    KeyListItemDirective,
    AvatarComponent,
    RoomAvatarComponent,
    GenericSearchComponent,
    TranslatePipe,
  ],
  templateUrl: './start-new-chat.component.html',
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--space-2);
      padding: var(--space-3);
    }
  `,
})
export class StartNewChatAppComponent {
  private readonly app = inject<AppRef<StartNewChatSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly outbox = inject(ChatOutbox);
  private readonly rooms = inject(RoomService);
  private readonly presence = inject(PresenceService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly rights = inject(RightsService);
  private readonly texts = inject(TranslateService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly recents = dataEventToSignal(this.chat.onRecentMessages);
  private readonly roomPresences = dataEventToSignal(this.rooms.roomPresences);

  /** Nobody is to send a message to the wrong person by a quick key. */
  protected readonly isForwarding = !!this.app.appSettings().forwardedText;
  protected readonly request = injectRequest();
  protected readonly searchTerm = computed(() => this.app.appSettings().searchTerm ?? '');
  protected readonly people = injectPeopleSearch(() => this.searchTerm().trim() || undefined);
  protected readonly loading = computed(() => (this.recents()?.loading ?? true) || this.people.isLoading());
  protected readonly actions = computed(() =>
    offeredActions(this.searchTerm(), this.user()?.userChatId, this.rights.hasRight('CreateChatRooms')),
  );

  private readonly latestChats = computed<readonly RecentChat[]>(() => {
    const { sentByJid, receivedByJid, room } = this.recents() ?? {};
    const dates = new Map<string, number>();
    for (const [jid, { date }] of [...(sentByJid ?? []), ...(receivedByJid ?? [])]) {
      dates.set(jid, Math.max(date, dates.get(jid) ?? 0));
    }
    const persons = Array.from(dates, ([jid, date]) => this.describePerson(jid, date));
    // Also those in which nobody has written yet.
    const roomJids = new Set([...(room?.keys() ?? []), ...(this.roomPresences()?.keys() ?? [])]);
    const rooms = Array.from(roomJids, (jid) => this.describeRoom(jid, room?.get(jid)?.date ?? 0));
    return [...persons, ...rooms].sort((a, b) => b.date - a.date);
  });
  private readonly recentChats = keepPlaces(this.latestChats, ({ jid }) => jid);
  /** First those who have one already, then everybody else who is found. */
  protected readonly partners = computed<readonly Partner[]>(() => {
    const recent = filterList(this.recentChats(), this.searchTerm(), [({ texts }) => texts]).filteredList;
    const known = new Set(
      [this.user()?.userChatId, ...recent.map(({ jid }) => jid)].map(JidHelper.getBareJidLowerCase),
    );
    const others = this.people.items().filter(({ jid }) => !known.has(JidHelper.getBareJidLowerCase(jid)));
    return fullNamesFirst(
      [...recent, ...others.map((person) => ({ ...person, isRoom: false }))],
      this.searchTerm(),
    );
  });

  constructor() {
    this.app.setTitle(
      this.isForwarding ? 'app.startNewChat.forward' : 'app.startNewChat',
      undefined,
      'icon-chat',
    );
    this.app.setLayoutingPreferences({
      sizes: [{ width: 500, height: 380 }],
      stretchable: true,
      tabable: true,
    });
  }

  private describePerson(jid: string, date: number): RecentChat {
    const person = this.presence.getPersonPresenceCached(jid);
    const name = person?.displayName || jid;
    const detail = person && detailOf(person);
    return {
      jid,
      name,
      detail,
      date,
      isRoom: false,
      texts: [jid, ...(person?.searchFieldValuesWithPhone() ?? [])],
    };
  }

  private describeRoom(jid: string, date: number): RecentChat {
    const { name = jid, description = '' } = this.roomPresences()?.get(jid) ?? {};
    return { jid, name, date, isRoom: true, texts: [jid, name, description] };
  }

  protected search(searchTerm: string): void {
    this.app.appSettings.update((settings) => ({ ...settings, searchTerm }));
  }

  protected open(partner: Partner): void {
    void this.request.run(() => this.show(partner));
  }

  private async show({ jid, isRoom }: Pick<Partner, 'jid' | 'isRoom'>): Promise<void> {
    const { forwardedText: text } = this.app.appSettings();
    if (text) await this.outbox.add({ receiverUri: jid, groupChat: isRoom, text });
    await (isRoom ? this.timelines.openForRoom(jid) : this.timelines.openForPersonJid(jid));
    this.app.close();
  }

  protected run(action: NewChatAction): void {
    const term = this.searchTerm().trim();
    void this.request.run(async () => {
      if (action === 'invitePresence') {
        await this.chat.sendSubscriptionEvent(term, 'SubscribeRequest');
        await this.show({ jid: term, isRoom: false });
      } else if (action === 'joinExternalRoom') {
        void createJoinExternal(this.app.layoutManager, term);
        this.app.close();
      } else {
        const room = createDefaultChatRoomInfo(term, this.texts.usedLanguage);
        const { chatRoomJid: jid } = await this.chat.createChatRoom(room);
        await this.show({ jid, isRoom: true });
      }
    });
  }
}
