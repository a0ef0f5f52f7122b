import { Component, computed, inject, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChooseNamesComponent, type FoundNames, type Named } from '../choose-names.component';
import type { RoomPopupSettings } from '../contract/apps';
import { type FoundPerson, injectPeopleSearch } from '../shared/find-people';

/** Asks others into a room: colleagues by their names, everybody else by the chat address. */
@Component({
  selector: 'room-invite',
  imports: [ChooseNamesComponent, TranslatePipe],
  template: `
    <choose-names
      [label]="'people.room.invite.search' | translate"
      [found]="people()"
      [(chosen)]="chosen"
      (searched)="words.set($event)"
    />
    <form class="stack" (submit)="invite($event, reason.value)">
      <input
        #reason
        class="input"
        maxlength="256"
        [placeholder]="'people.room.invite.reason' | translate"
        [attr.aria-label]="'people.room.invite.reason' | translate"
      />
      <button
        class="btn btn-solid"
        type="submit"
        [disabled]="!(chosen().length || pending.isUnfinished()) || request.running()"
        [attr.aria-busy]="request.running() || pending.isAwaited()"
      >
        {{ 'people.room.invite' | translate }}
      </button>
    </form>
  `,
  styles:
    ':host { display: grid; align-content: start; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }',
})
export class RoomInviteComponent {
  private readonly app = inject<AppRef<RoomPopupSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly texts = inject(TranslateService);
  private readonly roomJid = this.app.appSettings().roomJid;
  private readonly members = inject(RoomService).getChatRoomMemberListCached(this.roomJid);

  protected readonly words = signal('');
  protected readonly chosen = signal<readonly Named[]>([]);
  protected readonly request = injectRequest();
  protected readonly pending = inject(PendingInput);
  private readonly found = injectPeopleSearch(() => this.words());
  protected readonly people = computed((): FoundNames<Named> | undefined => {
    if (this.found.isLoading()) return undefined;
    const [words, found] = [this.words(), this.found.items()];
    const isKnown = found.some(({ jid }) => JidHelper.bareJidEquals(jid, words));
    const typed = JidHelper.isValidBareJid(words) && !isKnown ? [{ jid: words, name: words }] : [];
    return { words, names: [...typed, ...found].map((person) => this.describe(person)) };
  });

  constructor() {
    this.app.setTitle('people.room.invite', undefined, 'icon-plus');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }], forcePopupFullscreen: true });
  }

  private describe(person: FoundPerson): Named {
    const isTaken = this.members?.joinedUserPresences.some((member) =>
      JidHelper.bareJidEquals(member.originalUserJid, person.jid),
    );
    const detail = isTaken ? this.texts.getTranslation('people.room.invite.member') : person.detail;
    return { ...person, key: person.jid, detail, isTaken };
  }

  /** Whoever could not be invited stays chosen. */
  protected async invite(event: Event, reason: string): Promise<void> {
    event.preventDefault();
    if (!(await this.pending.settled())) return;
    for (const person of this.chosen()) {
      const asked = await this.request.run(() => this.chat.sendInvite(person.jid!, this.roomJid, reason), {
        key: 'people.room.invite.failed',
        args: person.name,
      });
      if (asked) this.chosen.update((chosen) => chosen.filter((one) => one !== person));
    }
    if (!this.chosen().length) this.app.close();
  }
}
