import { Component, computed, inject, signal } from '@angular/core';
import { UserAuthenticationMethodActionClientService } from '#api/clients/user-security';
import { ApiClientService } from '#api/contract/api-client';
import type { UserResponse } from '#api/messages/user-administration';
import { UserEmailAuthenticationForUserRequest } from '#api/messages/user-lists';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import {
  type EmailMethodProblems,
  EmailMethodProblemsComponent,
} from '../shared/email-method-problems.component';

const log = getLogger('UsersMfa');

/** Gives several users codes by mail at once, each at their own address. */
@Component({
  selector: 'users-mfa',
  imports: [EmailMethodProblemsComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    @if (allHaveOwnMfaMail()) {
      <p class="muted">{{ 'component.user-mfa.multi.all' | translate }}</p>
    } @else if (!allHaveMfaMailAllowed()) {
      <p class="muted">{{ 'component.user-mfa.multi.disallowed' | translate }}</p>
    } @else {
      <p class="muted">{{ 'component.user-mfa.multi.info' | translate }}</p>
      @for (choice of choices(); track choice.name) {
        <label class="choice">
          <input #box class="check" type="checkbox" [checked]="chosen().has(choice.name)" (change)="choose(choice.name, box.checked)" />
          {{ choice.key | translate }}
        </label>
      }
      @if (someHaveOwnMfaMail()) { <p class="muted">{{ 'component.user-mfa.multi.some' | translate }}</p> }
      <button class="btn" type="button" [attr.aria-busy]="busy()" [disabled]="busy()" (click)="create()">
        <i class="icon icon-mail" aria-hidden="true"></i>{{ 'component.user-mfa.multi.create' | translate }}
      </button>
    }
    <email-method-problems [(of)]="problems" />
  `,
  styles: ':host { --gap: var(--space-3); align-items: flex-start; }',
})
export class UsersMfaComponent {
  private readonly api = inject(ApiClientService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective).state;
  private readonly users = computed(() => this.form().objects() as readonly UserResponse[]);

  protected readonly busy = signal(false);
  protected readonly problems = signal<EmailMethodProblems | undefined>(undefined);
  private readonly haveOwn = computed(() =>
    this.users().map(
      ({ emailAuthMethods, personAddress }) =>
        !!emailAuthMethods?.some((method) => method?.email === personAddress?.email),
    ),
  );
  protected readonly allHaveOwnMfaMail = computed(() => this.haveOwn().every(Boolean));
  protected readonly someHaveOwnMfaMail = computed(() => this.haveOwn().some(Boolean));
  protected readonly allHaveMfaMailAllowed = computed(() =>
    this.users().every((user) => user.writeMfaEmailAllowed),
  );

  protected readonly choices = computed(() =>
    [
      { name: 'autoSend', key: 'userEmailAuthenticationMethod.autoSend' },
      { name: 'sendInfo', key: 'component.user-mfa.multi.sendInfo' },
      { name: 'resetDevices', key: 'component.user-mfa.multi.resetDevices' },
    ].filter(
      ({ name }) => name !== 'resetDevices' || this.users().some((user) => user.authenticatedDeviceEnabled),
    ),
  );
  protected readonly chosen = signal<ReadonlySet<string>>(new Set(['autoSend', 'sendInfo']));

  protected choose(name: string, wanted: boolean): void {
    this.chosen.update(
      (chosen) => new Set([...chosen].filter((other) => other !== name).concat(wanted ? name : [])),
    );
  }

  protected async create(): Promise<void> {
    const ids = this.users().flatMap(({ user }) => user?.id ?? []);
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('component.user-mfa.multi.confirm', [`${ids.length}`]),
      text: this.texts.getTranslation('component.user-mfa.methods.create.email.description'),
      confirm: this.texts.getTranslation('component.user-mfa.multi.create'),
      cancel: this.texts.getTranslation('generic.cancel'),
    });
    if (!confirmed) return;
    this.problems.set(undefined);
    this.busy.set(true);
    const offered = this.choices().map(({ name }) => name);
    const wants = (name: string) => offered.includes(name) && this.chosen().has(name);
    const request = UserEmailAuthenticationForUserRequest.of({
      userIds: ids,
      autoSend: wants('autoSend'),
      sendInfo: wants('sendInfo'),
      resetDevices: wants('resetDevices'),
    });
    try {
      this.problems.set(
        await new UserAuthenticationMethodActionClientService(this.api).createEmailAuth(request),
      );
    } catch (error) {
      log.reason('Create email auth for users', error)();
      this.problems.set({ failed: true });
    } finally {
      this.busy.set(false);
    }
  }
}
