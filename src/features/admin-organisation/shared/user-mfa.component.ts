import { Component, computed, inject, input } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { UserResponse } from '#api/messages/user-administration';
import { DocuHelpComponent } from '#features/documentation/shared/docu-help.component';
import { requireSecondFactor } from '#features/settings/shared/require-second-factor';
import { RejectionReason } from '#foundation/contract/errors';
import { TranslateService } from '#foundation/contract/texts';
import type { EntityApp } from '#ui/forms/contract/entity-screen';
import { ListDetailSettings } from '#ui/forms/contract/list-details';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { emailMethodApp, otpMethodApp } from '../contract/apps';
import { asker, mayChangePassword } from '../users/may-change';
import type { OtpType } from '../users/second-factor-screens';
import { createEmailCodes } from '../users/security-actions';

/** How a user proves to be the one beside the password; those who may, set it up from here. */
@Component({
  selector: 'user-mfa',
  imports: [DocuHelpComponent, TranslatePipe],
  host: { class: 'stack' },
  templateUrl: './user-mfa.component.html',
  styles:
    ':host { --gap: var(--space-3); } .line { flex-wrap: wrap; } .setting > .link { text-align: start; }',
})
export class UserMfaComponent {
  /** Inside a form, the user that the form shows. */
  readonly userResponse = input<UserResponse>();
  readonly isDocuButtonsDisabled = input(false);
  readonly isDocuHideActiveInfo = input(false);
  readonly isDocuHideActivateButton = input(false);

  private readonly app = inject(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective, { optional: true });
  protected readonly asker = asker();

  protected readonly request = injectRequest();
  protected readonly response = computed(
    () => this.userResponse() ?? (this.form?.state().objects()[0] as UserResponse | undefined),
  );
  protected readonly user = computed(() => this.response()?.user);
  protected readonly writeAllowed = computed(() => {
    const response = this.response();
    return !!response && mayChangePassword([response], this.asker());
  });
  protected readonly methods = computed(() => {
    const {
      emailAuthMethods = [],
      mfaEmailAuthenticationMethodsAllowed,
      otpAuthMethods = [],
    } = this.response() ?? {};
    const stateOf = (active = false, allowed = true) =>
      active ? (allowed ? 'active' : 'disallowed') : 'inactive';
    return [
      ...otpAuthMethods.flatMap((method) =>
        method ? { app: otpMethodApp, id: method.id, name: method.name, state: stateOf(method.active) } : [],
      ),
      ...emailAuthMethods.flatMap((method) => {
        if (!method) return [];
        const state = stateOf(method.active, mfaEmailAuthenticationMethodsAllowed);
        return { app: emailMethodApp, id: method.id, name: method.email, state };
      }),
    ];
  });
  /** Whoever has the mail address of their entry can be given it in one step. */
  private readonly ownAddress = computed(() => {
    const { emailAuthMethods, personAddress } = this.response() ?? {};
    return this.writeAllowed() && !emailAuthMethods?.length ? personAddress?.email : undefined;
  });

  protected openMethod(anchor: HTMLElement, app: EntityApp, id: number): void {
    void this.open(anchor, app, ListDetailSettings.details([id]));
  }

  protected openNewOtpAuth(anchor: HTMLElement, type: OtpType): void {
    void this.open(anchor, otpMethodApp, ListDetailSettings.create(otpMethodApp.entityName), type);
  }

  protected async openNewEmailAuth(anchor: HTMLElement): Promise<void> {
    const address = this.ownAddress();
    if (!address)
      await this.open(anchor, emailMethodApp, ListDetailSettings.create(emailMethodApp.entityName));
    else if (await this.ask('component.user-mfa.methods.create.email', address))
      await this.createNewEmailAuth();
  }

  /** Only asks the server for a change; what comes of it arrives with the user. */
  protected async requireMfa(required: boolean): Promise<void> {
    const { id = 0, requireMultiFactorAuthentication } = this.user() ?? {};
    const action = required ? 'activate' : 'deactivate';
    if (!!requireMultiFactorAuthentication === required) return;
    if (!(await this.ask(`component.user-mfa.${action}`))) return;
    const key = `error.mfa.${action}`;
    await this.request.run(() => requireSecondFactor(this.api, id, required, key), key);
  }

  private async createNewEmailAuth(): Promise<void> {
    await this.request.run(async () => {
      const [problem] = await createEmailCodes(this.api, [this.user()?.id ?? 0], { autoSend: true });
      if (problem) throw RejectionReason.from(problem, { titleKey: problem.messageKey, hideReason: true });
    }, 'component.user-mfa.methods.create.email.error');
  }

  private open(anchor: HTMLElement, app: EntityApp, listDetailSettings: ListDetailSettings, type?: OtpType) {
    const filter = { userId: this.user()?.id, type };
    return this.app.openAssociatePopup(anchor, 'second-factor', app, { listDetailSettings, filter });
  }

  private ask(key: string, ...parameters: readonly string[]): Promise<boolean> {
    return this.dialogs.ask({
      title: this.texts.getTranslation(`${key}.confirmation`, [...parameters]),
      text: this.texts.getTranslation(`${key}.description`),
      confirm: this.texts.getTranslation(`${key}.button`),
      cancel: this.texts.getTranslation('generic.cancel'),
    });
  }
}
