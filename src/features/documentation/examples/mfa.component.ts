import { Component, computed, inject } from '@angular/core';
import { Address } from '#api/messages/contacts';
import { UserResponse } from '#api/messages/user-administration';
import { UserEmailAuthenticationMethod, UserOtpAuthenticationMethod } from '#api/messages/user-security';
import { User } from '#api/messages/users';
import { UserMfaComponent } from '#features/admin-organisation/shared/user-mfa.component';
import { TranslateService } from '#foundation/contract/texts';
import { ExampleComponent } from './example';

/** Nobody has such an id. */
const nobody = { id: -1, userId: -1 };

function createMfaUserResponse(email: string, isEmpty: boolean): UserResponse {
  const otp = UserOtpAuthenticationMethod.of({ ...nobody, name: 'Opt', active: true, createdAt: new Date() });
  const mail = UserEmailAuthenticationMethod.of({ ...nobody, email, active: true });
  return UserResponse.of({
    otpAuthMethods: isEmpty ? [] : [otp],
    emailAuthMethods: isEmpty ? [] : [mail],
    writeMfaOtpAllowed: true,
    writeMfaEmailAllowed: true,
    mfaEmailAuthenticationMethodsAllowed: true,
    personAddress: Address.of({ email }),
    user: User.of({ requireMultiFactorAuthentication: !isEmpty }),
  });
}

/** The second factors of a sample person, as the administration shows them. */
@Component({
  selector: 'mfa-example',
  imports: [UserMfaComponent],
  template: `
    <user-mfa
      [userResponse]="response()"
      [isDocuButtonsDisabled]="isOn('disableButtons')"
      [isDocuHideActiveInfo]="isOn('hideActiveInfo')"
      [isDocuHideActivateButton]="isOn('hideActivateButton')"
    />
  `,
})
export class MfaExampleComponent extends ExampleComponent {
  private readonly email = inject(TranslateService).getTranslation('tour.person.jid');
  protected readonly response = computed(() => createMfaUserResponse(this.email, this.isOn('empty')));
}
