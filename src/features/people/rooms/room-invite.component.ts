import { Component, computed, inject, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { JidHelper } from '#foundation/contract/jids';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TranslatePipe } from '#ui/widgets/translate';
import type { RoomPopupSettings } from '../contract/apps';
import { AvatarComponent } from '../shared/avatar.component';
import { type FoundPerson, injectPeopleSearch } from '../shared/find-people';

/** Asks others into a room: colleagues by their names, everybody else by the chat address. */
@Component({
  selector: 'room-invite',
  imports: [KeyListDirective, KeyListItemDirective, AvatarComponent, GenericSearchComponent, TranslatePipe],
  template: `
    <generic-search
      [searchText]="term()"
      [placeholderText]="'people.room.invite.search' | translate"
      [loading]="found.isLoading()"
      (searchChanged)="term.set($event)"
      [results]="results"
    />
    <div class="found" ui-key-list #results="ui-key-list">
      @for (person of people(); track person.jid) {
        <div class="row" [attr.aria-current]="isChosen(person) || null">
          <avatar [jid]="person.jid" [name]="person.name" />
          <button
            class="row-main"
            type="button"
            ui-key-item
            [attr.aria-pressed]="isChosen(person)"
            (click)="toggle(person)"
          >
            <span class="row-name">{{ person.name }}</span>
            @if (person.detail) {
              <small>{{ person.detail }}</small>
            }
          </button>
          @if (isChosen(person)) {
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
      <button class="btn btn-solid" type="submit" [disabled]="!chosen().length || request.running()" [attr.aria-busy]="request.running()">
        {{ 'people.room.invite' | translate }}
      </button>
    </form>
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }
    .found { max-height: 16rem; overflow: auto; }
  `,
})
export class RoomInviteComponent {
  private readonly app = inject<AppRef<RoomPopupSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly roomJid = this.app.appSettings().roomJid;
  private readonly members = inject(RoomService).getChatRoomMemberListCached(this.roomJid);

  protected readonly term = signal('');
  protected readonly chosen = signal<readonly FoundPerson[]>([]);
  protected readonly request = injectRequest();
  protected readonly found = injectPeopleSearch(() => this.term().trim());
  protected readonly people = computed((): readonly FoundPerson[] => {
    const term = this.term().trim();
    const found = this.found.items();
    const isKnown = found.some(({ jid }) => JidHelper.bareJidEquals(jid, term));
    const typed = JidHelper.isValidBareJid(term) && !isKnown ? [{ jid: term, name: term }] : [];
    const fitting = [...typed, ...found.filter(({ jid }) => !this.isMember(jid))];
    // Whoever was chosen stays in sight while the user looks for the next one.
    return [...fitting, ...this.chosen().filter(({ jid }) => !fitting.some((person) => person.jid === jid))];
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

  protected isChosen({ jid }: FoundPerson): boolean {
    return this.chosen().some((person) => person.jid === jid);
  }

  protected toggle(person: FoundPerson): void {
    const others = this.chosen().filter(({ jid }) => jid !== person.jid);
    this.chosen.set(this.isChosen(person) ? others : [...others, person]);
    // For the next name.
    this.term.set('');
  }

  /** Whoever could not be invited stays chosen. */
  protected async invite(event: Event, reason: string): Promise<void> {
    event.preventDefault();
    for (const person of this.chosen()) {
      const asked = await this.request.run(() => this.chat.sendInvite(person.jid, this.roomJid, reason));
      if (asked) this.toggle(person);
    }
    if (!this.chosen().length) this.app.close();
  }
}
