import { Component, computed, inject, signal } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import { filterList } from '../../../foundation/contract/helpers';
import { NotificationService } from '../../notifications/contract/notifications';
import { PresenceService } from '../../people/contract/presence';
import { PersonAvatarComponent } from '../../people/shared/person-avatar.component';
import { AppRef } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TimelineOpenService } from '../../timeline/contract/open';
import { KeyListDirective, KeyListItemDirective } from '../../widgets/key-list';
import { SearchComponent } from '../../widgets/search';
import { TranslatePipe } from '../../widgets/translate';
import { ChatService } from '../contract/chat';
import { RoomService } from '../contract/rooms';
import type { StartNewChatSettings } from './new-chat-app';
import { type NewChatAction, offeredActions } from './offered-actions';

interface RecentChat {
  readonly jid: string;
  readonly name: string;
  readonly isRoom: boolean;
  readonly date: number;
  readonly texts: readonly string[];
}

/** Leads back to a conversation, and to new ones. */
@Component({
  selector: 'start-new-chat',
  imports: [KeyListDirective, KeyListItemDirective, PersonAvatarComponent, SearchComponent, TranslatePipe],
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
export class StartNewChatComponent {
  private readonly app = inject<AppRef<StartNewChatSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly presence = inject(PresenceService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly rights = inject(RightsService);
  private readonly notifications = inject(NotificationService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly recents = dataEventToSignal(this.chat.onRecentMessages);
  private readonly roomPresences = dataEventToSignal(this.rooms.roomPresences);

  protected readonly busy = signal(false);
  protected readonly searchTerm = computed(() => this.app.appSettings().searchTerm ?? '');
  protected readonly loading = computed(() => this.recents()?.loading ?? true);
  protected readonly actions = computed(() =>
    offeredActions(this.searchTerm(), this.user()?.userChatId, this.rights.hasRight('CreateChatRooms')),
  );

  private readonly recentChats = computed<readonly RecentChat[]>(() => {
    const { sentByJid, receivedByJid, room } = this.recents() ?? {};
    const dates = new Map<string, number>();
    for (const [jid, { date }] of [...(sentByJid ?? []), ...(receivedByJid ?? [])]) {
      dates.set(jid, Math.max(date, dates.get(jid) ?? 0));
    }
    const persons = Array.from(dates, ([jid, date]) => this.describePerson(jid, date));
    const rooms = Array.from(room ?? [], ([jid, { date }]) => this.describeRoom(jid, date));
    return [...persons, ...rooms].sort((a, b) => b.date - a.date);
  });
  protected readonly filteredRecentChats = computed(
    () => filterList(this.recentChats(), this.searchTerm(), [({ texts }) => texts]).filteredList,
  );

  constructor() {
    this.app.setTitle('app.startNewChat', undefined, 'icon-chat');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 500, height: 380 }],
      stretchable: true,
      tabable: true,
    });
  }

  private describePerson(jid: string, date: number): RecentChat {
    const person = this.presence.getPersonPresenceCached(jid);
    const name = person?.displayName || jid;
    return { jid, name, date, isRoom: false, texts: [jid, ...(person?.searchFieldValuesWithPhone() ?? [])] };
  }

  private describeRoom(jid: string, date: number): RecentChat {
    const { name = jid, description = '' } = this.roomPresences()?.get(jid) ?? {};
    return { jid, name, date, isRoom: true, texts: [jid, name, description] };
  }

  protected search(searchTerm: string): void {
    this.app.appSettings.set({ searchTerm });
  }

  protected async open({ jid, isRoom }: Pick<RecentChat, 'jid' | 'isRoom'>): Promise<void> {
    await (isRoom ? this.timelines.openForRoom(jid) : this.timelines.openForPersonJid(jid));
    this.app.close();
  }

  protected async run(action: NewChatAction): Promise<void> {
    const term = this.searchTerm().trim();
    this.busy.set(true);
    try {
      if (action === 'invitePresence') {
        await this.chat.sendSubscriptionEvent(term, 'SubscribeRequest');
        await this.open({ jid: term, isRoom: false });
      } else if (action === 'joinExternalRoom') {
        await this.chat.join(term, { autoJoin: true });
        await this.open({ jid: term, isRoom: true });
      } else {
        const { chatRoomJid: jid } = await this.chat.createChatRoom({ name: term });
        await this.open({ jid, isRoom: true });
      }
    } catch (error) {
      this.notifications.publishError(error);
    } finally {
      this.busy.set(false);
    }
  }
}
