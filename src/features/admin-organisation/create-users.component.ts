import { Component, computed, inject, signal } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { PersonCreateUserRequest } from '#api/messages/contact-requests';
import { Person } from '#api/messages/contacts';
import type { EntityId } from '#api/messages/envelope';
import { Group } from '#api/messages/organisation';
import { Role } from '#api/messages/roles';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { CollectionEditComponent } from '#ui/forms/fields/collection-edit.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { FeedbackDisplayComponent } from '#ui/forms/shared/feedback-display.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('CreateUsers');
const action = 'app.contact.details.create-user.multiselect';

/** Gives the people of the form a login. */
@Component({
  selector: 'create-users',
  imports: [BoolEditComponent, CollectionEditComponent, FeedbackDisplayComponent, TranslatePipe],
  template: `
    @if (outcome(); as shown) {
      <feedback-display
        allowClose
        [colorMode]="shown.hasFailed ? 'error' : 'success'"
        [messageKey]="shown.hasFailed ? 'generic.err' : 'generic.success'"
        [additionalMessage]="shown.lines.join('\\n')"
        (onClose)="outcome.set(undefined)"
      />
    } @else if (allowed()) {
      <details>
        <summary class="label">{{ 'app.contact.details.create-user.multiselect' | translate }}</summary>
        <div class="stack">
          <collection-edit [fieldType]="roles" labelKey="generic.roles" [(value)]="roleIds" />
          <collection-edit [fieldType]="groups" labelKey="generic.groups" [(value)]="groupIds" />
          <bool-edit labelKey="contact.emailAsLogin" [(value)]="emailAsLogin" />
          <button
            class="btn"
            type="button"
            [attr.aria-busy]="processing()"
            [disabled]="!roleIds()?.length || processing()"
            (click)="create()"
          >
            {{ 'app.contact.details.create-user.multiselect' | translate }}
          </button>
        </div>
      </details>
    }
  `,
  styles: `
    .stack { padding-top: var(--space-3); }
    .btn { width: fit-content; }
  `,
})
export class CreateUsersComponent {
  private readonly contacts = new ContactClientService(inject(ApiClientService));
  private readonly dialogs = inject(DialogService);
  private readonly displays = inject(EntityDisplayService);
  private readonly form = inject(FormStateDirective).state;
  private readonly notifications = inject(NotificationService);
  private readonly rights = inject(RightsService);
  private readonly texts = inject(TranslateService);

  protected readonly roles = FieldTypes.Set(FieldTypes.LookupNotNull(Role));
  protected readonly groups = FieldTypes.Set(FieldTypes.LookupNotNull(Group));
  protected readonly roleIds = signal<readonly EntityId[] | undefined>(undefined);
  protected readonly groupIds = signal<readonly EntityId[] | undefined>(undefined);
  protected readonly emailAsLogin = signal<boolean | undefined>(false);
  protected readonly processing = signal(false);
  /** With a line for each person who was refused a login for a reason. */
  protected readonly outcome = signal<
    { readonly hasFailed: boolean; readonly lines: readonly string[] } | undefined
  >(undefined);

  protected readonly allowed = computed(() => {
    const people = this.form().objects();
    const right = people.length > 1 ? 'Administrator' : 'CreateUsers';
    const isNew = (contact: unknown) => contact instanceof Person && !contact.usersIds?.length;
    return this.form().mode() === 'View' && this.rights.hasRight(right) && people.every(isNew);
  });

  protected async create(): Promise<void> {
    const name = this.texts.getTranslation(action);
    const question = {
      title: name,
      text: this.texts.getTranslation('generic.pleaseConfirm'),
      confirm: name,
      cancel: this.texts.getTranslation('generic.cancel'),
    };
    if (this.processing() || !(await this.dialogs.ask(question))) return;
    this.processing.set(true);
    try {
      const { rejectionReasonByPersonId } = await this.contacts.createUsers(this.request());
      const refused = [...(rejectionReasonByPersonId ?? [])];
      const lines = refused.flatMap(([id, reason]) => (reason ? this.lineFor(id, reason) : []));
      this.outcome.set({ hasFailed: refused.length > 0, lines });
    } catch (error) {
      log.reason('Create users', error)();
      this.outcome.set({ hasFailed: true, lines: [] });
      this.notifications.publishError(error, { key: action });
    } finally {
      this.processing.set(false);
    }
  }

  private request(): PersonCreateUserRequest {
    const numbers = (ids: readonly EntityId[] | undefined) => (ids ?? []).map(Number);
    return PersonCreateUserRequest.of({
      personIds: this.form()
        .objects()
        .map(({ id }) => id),
      roleIds: numbers(this.roleIds()),
      groupIds: numbers(this.groupIds()),
      emailAsLogin: this.emailAsLogin() ?? false,
    });
  }

  private lineFor(personId: number, reason: string): string {
    const name = this.displays.get('Person', personId)?.fullDisplay ?? personId;
    return `${name}: ${this.texts.getTranslationIfExists(reason)}`;
  }
}
