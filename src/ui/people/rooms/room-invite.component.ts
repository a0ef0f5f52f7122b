import { Component, computed, inject, signal } from '@angular/core';
import { toggled } from '../../../foundation/contract/helpers';
import { JidHelper } from '../../../foundation/contract/jids';
import { ChatService } from '../../chat/contract/chat';
import { RoomService } from '../../chat/contract/rooms';
import { NotificationService } from '../../notifications/contract/notifications';
import { AppRef } from '../../shell/contract/layout';
import { KeyListDirective, KeyListItemDirective } from '../../widgets/key-list';
import { SearchComponent } from '../../widgets/search';
import { TranslatePipe } from '../../widgets/translate';
import type { RoomPopupSettings } from '../contract/apps';
import { type FoundPerson, injectPeopleSearch } from '../shared/find-people';
import { PersonAvatarComponent } from '../shared/person-avatar.component';

/** Asks others into a room: colleagues by their names, everybody else by the chat address. */
@Component({
  selector: 'room-invite',
  imports: [KeyListDirective, KeyListItemDirective, PersonAvatarComponent, SearchComponent, TranslatePipe],
  template: `
    <ui-search
      [text]="term()"
      [placeholder]="'people.room.invite.search' | translate"
      [loading]="found.isLoading()"
      (searchChanged)="term.set($event)"
    />
    <div class="found" ui-key-list>
      @for (person of people(); track person.jid) {
        <div class="row" [attr.aria-current]="chosen().includes(person.jid) || null">
          <person-avatar [jid]="person.jid" [name]="person.name" />
          <button
            class="row-main"
            type="button"
            ui-key-item
            [attr.aria-pressed]="chosen().includes(person.jid)"
            (click)="toggle(person.jid)"
          >
            <span class="row-name">{{ person.name }}</span>
            @if (person.detail) {
              <small>{{ person.detail }}</small>
            }
          </button>
          @if (chosen().includes(person.jid)) {
            <span class="row-end"><i class="icon icon-check" aria-hidden="true"></i></span>
          }
        </div>
      }
    </div>
    <form class="stack" (submit)="invite($event, reason.value)">
      <input
        #reason
        class="input"
        maxlength="256"
        [placeholder]="'people.room.invite.reason' | translate"
        [attr.aria-label]="'people.room.invite.reason' | translate"
      />
      <button class="btn btn-solid" type="submit" [disabled]="!chosen().length || busy()" [attr.aria-busy]="busy()">
        {{ 'people.room.invite' | translate }}
      </button>
    </form>
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); padding: var(--space-3) var(--space-4) var(--space-4); }
    .found { max-height: 16rem; overflow: auto; }
  `,
})
export class RoomInviteComponent {
  private readonly app = inject<AppRef<RoomPopupSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly notifications = inject(NotificationService);
  private readonly roomJid = this.app.appSettings().roomJid;
  private readonly members = inject(RoomService).getChatRoomMemberListCached(this.roomJid);

  protected readonly term = signal('');
  protected readonly chosen = signal<readonly string[]>([]);
  protected readonly busy = signal(false);
  protected readonly found = injectPeopleSearch(() => this.term().trim());
  protected readonly people = computed((): readonly FoundPerson[] => {
    const term = this.term().trim();
    const found = this.found.items();
    const isKnown = found.some(({ jid }) => JidHelper.bareJidEquals(jid, term));
    const typed = JidHelper.isValidBareJid(term) && !isKnown ? [{ jid: term, name: term }] : [];
    return [...typed, ...found.filter(({ jid }) => !this.isMember(jid))];
  });

  constructor() {
    this.app.setTitle('people.room.invite', undefined, 'icon-plus');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }], forcePopupFullscreen: true });
  }

  private isMember(jid: string): boolean {
    return !!this.members?.joinedUserPresences.some((member) =>
      JidHelper.bareJidEquals(member.originalUserJid, jid),
    );
  }

  protected toggle(jid: string): void {
    this.chosen.update((chosen) => toggled(chosen, jid));
  }

  /** Whoever could not be invited stays chosen. */
  protected async invite(event: Event, reason: string): Promise<void> {
    event.preventDefault();
    this.busy.set(true);
    for (const jid of this.chosen()) {
      try {
        await this.chat.sendInvite(jid, this.roomJid, reason);
        this.toggle(jid);
      } catch (error) {
        this.notifications.publishError(error);
      }
    }
    this.busy.set(false);
    if (!this.chosen().length) this.app.close();
  }
}
