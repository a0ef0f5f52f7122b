import { booleanAttribute, Component, effect, inject, input, ViewEncapsulation } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';
import { SampleLogin } from '../sample-login';
import { LoginCredentialsComponent } from '../views/credentials.component';
import { LoginInitialPasswordComponent } from '../views/initial-password.component';
import { LoginSecondFactorComponent } from '../views/second-factor.component';

/** The login page as a picture for the documentation: drawn by the same views, so it always looks the same. */
@Component({
  selector: 'login-form-sample',
  imports: [
    LoginCredentialsComponent,
    LoginInitialPasswordComponent,
    LoginSecondFactorComponent,
    TranslatePipe,
  ],
  providers: [SampleLogin, { provide: LoginPage, useExisting: SampleLogin }],
  host: { class: 'card login-form' },
  template: `
    @if (welcome()) {
      <p class="muted">{{ 'login.welcome.intro' | translate }}</p>
    }
    @switch (page.selectedTab()) {
      @case ('Mfa') { <login-second-factor /> }
      @case ('InitPassword') { <login-initial-password /> }
      @default { <login-credentials [steps]="mobile()" /> }
    }
  `,
  styleUrl: '../login-form.css',
  encapsulation: ViewEncapsulation.None,
})
export class LoginFormComponent {
  /** Draws what a phone shows. */
  readonly mobile = input(false, { transform: booleanAttribute });
  readonly mfa = input(false, { transform: booleanAttribute });
  /** Draws the question for the server, where a phone asks for it first. */
  readonly domain = input(false, { transform: booleanAttribute });
  readonly welcome = input(true);

  protected readonly page = inject(SampleLogin);

  constructor() {
    effect(() => this.page.showSecondFactor(this.mfa()));
    effect(() => this.page.validBaseUrl.set(!this.domain()));
  }
}
