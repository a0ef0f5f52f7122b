import { Component, type ElementRef, effect, inject, input, output, signal, viewChild } from '@angular/core';
import { isActingForOther } from '#features/chat/contract/access';
import { ChatService } from '#features/chat/contract/chat';
import { EqualityHelper } from '#foundation/contract/equality';
import { TranslateService } from '#foundation/contract/texts';
import { lineText, type NotificationText } from '#ui/frame/contract/notification';
import { errorLines } from '#ui/frame/contract/notifications';
import { draftOf } from '#ui/frame/shared/draft';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChooseGroupsComponent } from '../choose-groups.component';
import { storedGroups } from '../contract/groups';
import type { PersonPresence, RoutePresence } from '../contract/presence';
import { injectFailedLater } from '../shared/failed-later';
import { injectUpdateRouteBuddy } from '../update-route-buddy';

const ownNameOf = (entry: PersonPresence | RoutePresence): string | undefined =>
  'routeId' in entry ? entry.routeBuddy?.fullDisplay : entry.vcard?.fullDisplay || entry.presence?.name;

/** Names an entry of the presence list anew, puts it into other groups or removes it. */
@Component({
  selector: 'edit-entry',
  imports: [ChooseGroupsComponent, TranslatePipe],
  template: `
    <form class="stack" (submit)="save($event)">
      @for (error of editErrors(); track $index) {
        <p class="banner tone-danger" role="alert">{{ textOf(error) }}</p>
      }
      @if (removing()) {
        <p>{{ 'app.dial-card.presence.confirm-delete' | translate: entry().displayName }}</p>
        <div class="line">
          <button class="btn btn-solid tone-danger" type="button" [attr.aria-busy]="request.running()" (click)="delete()">
            {{ 'people.entry.remove' | translate }}
          </button>
          <button #first class="btn" type="button" (click)="done.emit()">{{ 'generic.cancel' | translate }}</button>
        </div>
      } @else {
        <label class="field">
          <span class="label">{{ 'people.nickname' | translate }}</span>
          <input
            #first
            #field
            class="input"
            maxlength="128"
            [readOnly]="request.running()"
            [value]="editName()"
            (input)="editName.set(field.value)"
          />
        </label>
        <choose-groups [(groups)]="editGroups" />
        <div class="line">
          <button class="btn btn-solid" type="submit" [attr.aria-busy]="request.running()">
            {{ 'generic.save' | translate }}
          </button>
          <button class="btn" type="button" (click)="done.emit()">{{ 'generic.cancel' | translate }}</button>
        </div>
      }
    </form>
  `,
  styles: ':host { display: block; padding: var(--space-2) 0; }',
})
export class EditEntryComponent {
  readonly entry = input.required<PersonPresence | RoutePresence>();
  /** Asks whether to remove the entry, in place of the form. */
  readonly removing = input(false);
  readonly done = output();
  readonly removed = output();

  protected readonly editName = draftOf(() => this.entry().displayName);
  protected readonly editGroups = draftOf(() => this.entry().groups);
  protected readonly request = injectRequest();
  protected readonly editErrors = signal<readonly NotificationText[]>([]);

  private readonly texts = inject(TranslateService);
  protected readonly textOf = (line: NotificationText) => lineText(this.texts, line);
  private readonly chat = inject(ChatService);
  private readonly failedLater = injectFailedLater();
  private readonly updateRoute = injectUpdateRouteBuddy();

  private readonly first = viewChild<ElementRef<HTMLElement>>('first');

  constructor() {
    // As long as the keyboard is in the form, the card stays, wherever the mouse is.
    effect(() => this.first()?.nativeElement.focus());
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    const { displayName, groups } = this.entry();
    // Without a name of the user's own, people and lines go by theirs.
    const name = this.editName().trim() || ownNameOf(this.entry());
    if (!name) {
      this.editErrors.set([{ key: 'validationError.required' }]);
      return;
    }
    const newName = name === displayName ? undefined : name;
    const chosen = storedGroups(this.editGroups());
    const newGroups = EqualityHelper.equals(chosen, storedGroups(groups)) ? undefined : chosen;
    if (!newName && !newGroups) {
      this.done.emit();
      return;
    }
    const success = await this.run((entry) =>
      'routeId' in entry
        ? this.updateRoute({
            routeId: entry.routeId,
            updateDisplayName: newName !== undefined,
            newDisplayName: newName,
            updateGroups: newGroups !== undefined,
            newGroups,
            updateVisible: true,
            newVisible: true,
          })
        : this.chat.updateChatBuddy(entry.jid ?? '', newName, newGroups),
    );
    if (success) this.done.emit();
  }

  protected async delete(): Promise<void> {
    const success = await this.run((entry) =>
      'routeId' in entry
        ? this.updateRoute({ routeId: entry.routeId, updateVisible: true, newVisible: false })
        : this.chat.deleteChatBuddy(entry.jid ?? ''),
    );
    if (success) this.removed.emit();
  }

  /** True when the server has taken it. */
  private run(change: (entry: PersonPresence | RoutePresence) => Promise<void>): Promise<boolean> {
    this.editErrors.set([]);
    return this.request.run(
      () => change(this.entry()),
      (error) => {
        this.editErrors.set(
          isActingForOther(error) ? [{ key: 'error.admin.chat-access' }] : errorLines(error),
        );
        this.failedLater(error, { key: 'app.vcard.update.failed' });
      },
    );
  }
}
