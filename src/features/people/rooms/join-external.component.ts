import { Component, inject, input, output, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { type JoinError, joinErrorOf } from '#features/chat/shared/join-error';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { PresenceService } from '../contract/presence';
import { injectFailedLater } from '../shared/failed-later';

/** Enters a room of another server, which no list shows before. */
@Component({
  selector: 'join-external-room',
  imports: [TranslatePipe],
  template: `
    <form class="stack" (submit)="join($event, address.value, nick.value, secret.value)">
      @if (error(); as error) {
        <p class="banner tone-danger" role="alert">{{ error.key | translate: address.value : error.details }}</p>
      }
      <label class="field">
        <span class="label">{{ 'people.room.address' | translate }}</span>
        <input
          #address
          class="input"
          autocomplete="off"
          placeholder="raum@server.example"
          [value]="roomJid() ?? ''"
          (input)="valid.set(isValid(address.value))"
        />
      </label>
      <label class="field">
        <span class="label">{{ 'people.room.nick' | translate }}</span>
        <input #nick class="input" maxlength="128" autocomplete="off" [value]="nickName() ?? me()?.nickName ?? ''" />
      </label>
      <label class="field">
        <span class="label">{{ 'people.room.password' | translate }}</span>
        <input #secret class="input" type="password" autocomplete="off" [value]="password() ?? ''" />
      </label>
      <div class="line">
        <button
          class="btn btn-solid"
          type="submit"
          [disabled]="!(valid() ?? isValid(roomJid())) || request.running()"
          [attr.aria-busy]="request.running()"
        >
          {{ 'app.room.joinExternal.join' | translate }}
        </button>
      </div>
    </form>
  `,
})
export class JoinExternalRoomComponent {
  /** As an invitation or a search names it. */
  readonly roomJid = input<string>();
  readonly nickName = input<string>();
  readonly password = input<string>();
  readonly joined = output();

  private readonly chat = inject(ChatService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly failedLater = injectFailedLater();
  protected readonly me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  protected readonly isValid = (jid: string | undefined) => !!jid && JidHelper.isValidBareJid(jid.trim());
  /** Unknown until somebody types. */
  protected readonly valid = signal<boolean | undefined>(undefined);
  protected readonly request = injectRequest();
  protected readonly error = signal<JoinError | undefined>(undefined);

  protected async join(event: Event, address: string, nick: string, password: string): Promise<void> {
    event.preventDefault();
    const jid = address.trim();
    if (!this.isValid(jid)) return;
    this.error.set(undefined);
    const wishes = { autoJoin: true, nick: nick.trim() || undefined, password: password || undefined };
    const joined = await this.request.run(
      async () => {
        if (!(await this.chat.join(jid, wishes))) throw undefined;
      },
      (error) => {
        const reason = joinErrorOf(error);
        this.error.set(reason);
        this.failedLater(undefined, { key: reason.key, args: [jid, reason.details] });
      },
    );
    if (!joined) return;
    void this.timelines.openForRoom(jid);
    this.joined.emit();
  }
}
