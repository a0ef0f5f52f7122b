import { Component, computed, inject } from '@angular/core';
import { Company, type Contact, Person } from '#api/messages/contacts';
import { UserResponse } from '#api/messages/user-administration';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';

/** Whom a form is about, with a face that opens the card, and what keeps a user from working. */
@Component({
  selector: 'contact-head',
  imports: [EntityDisplayComponent, AvatarComponent, PopupAnchorDirective, TranslatePipe],
  template: `
    @if (contact(); as contact) {
      <div class="line">
        <button type="button" [clickPopup]="card" [attr.aria-label]="'generic.person' | translate">
          <avatar avatarSize="Medium" showIndicator [contactId]="contact.id" />
        </button>
        <span class="muted">
          {{ detail() }}
          @if (contact.addressBookId > 0) { <entity-display className="AddressBook" [id]="contact.addressBookId" /> }
        </span>
      </div>
    }
    @for (notice of notices(); track notice) {
      <p class="banner tone-warning">
        <i class="icon icon-warning" aria-hidden="true"></i>{{ 'user.notice.' + notice | translate }}
      </p>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-3); } :host > * { margin-bottom: var(--space-4); }',
})
export class ContactHeadComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly single = computed((): object | undefined => {
    const [object, other] = this.form().objects();
    return other || this.form().mode() === 'Create' ? undefined : object;
  });
  private readonly user = computed(() => {
    const object = this.single();
    return object instanceof UserResponse ? object : undefined;
  });
  protected readonly contact = computed(() => {
    const contact = this.user()?.person ?? (this.single() as Contact | undefined);
    return contact instanceof Person || contact instanceof Company ? contact : undefined;
  });
  protected readonly detail = computed(() => {
    const contact = this.contact();
    return contact instanceof Person ? contact.externaldivision || contact.position : undefined;
  });
  protected readonly notices = computed(() => {
    const { blocked, issueDeviceWarning } = this.user() ?? {};
    return [...(blocked ? ['blocked'] : []), ...(issueDeviceWarning ? ['devices'] : [])];
  });
  protected readonly card = popupForDialCard(() => {
    const contact = this.contact();
    return contact instanceof Company ? { companyId: contact.id } : { personId: contact?.id };
  });
}
