import { Component, computed, model } from '@angular/core';
import type { UserEmailAuthenticationForUserResponse } from '#api/messages/user-lists';
import { EntityListDisplayComponent } from '#ui/forms/shared/entity-list-display.component';
import { FeedbackDisplayComponent } from '#ui/forms/shared/feedback-display.component';
import { TranslatePipe } from '#ui/widgets/translate';

export type EmailMethodProblems = Partial<
  Pick<UserEmailAuthenticationForUserResponse, 'noEmailAddress' | 'insufficientRights'>
> & { readonly failed?: boolean };

/** Who did not get codes by mail, and why; nothing where all went well. */
@Component({
  selector: 'email-method-problems',
  imports: [EntityListDisplayComponent, FeedbackDisplayComponent, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @if (failed()) {
      <feedback-display
        allowClose
        colorMode="error"
        messageKey="component.user-mfa.methods.create.email.error"
        (onClose)="of.set(undefined)"
      />
      @for (list of lists(); track list.key) {
        <p class="label">{{ list.key | translate }}</p>
        <entity-list-display className="User" showIcon [entityIds]="list.ids" />
      }
    }
  `,
})
export class EmailMethodProblemsComponent {
  readonly of = model<EmailMethodProblems>();

  protected readonly lists = computed(() => {
    const { insufficientRights = [], noEmailAddress = [] } = this.of() ?? {};
    return [
      { key: 'component.user-mfa.noEmailAddress', ids: noEmailAddress },
      { key: 'component.user-mfa.insufficientRights', ids: insufficientRights },
    ].filter(({ ids }) => ids.length);
  });
  protected readonly failed = computed(() => !!this.of()?.failed || this.lists().length > 0);
}
