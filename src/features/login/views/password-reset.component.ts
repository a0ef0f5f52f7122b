import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';
import { LoginFieldComponent } from './field.component';
import { LoginServerComponent } from './server.component';
import { LoginSubmitComponent } from './submit.component';

/** A new password, for whoever came with a link from a mail. */
@Component({
  selector: 'login-password-reset',
  imports: [LoginFieldComponent, LoginServerComponent, LoginSubmitComponent, TranslatePipe],
  template: `
    <form class="stack" novalidate (submit)="$event.preventDefault(); page.onExecuteLogin()">
      <h1 class="heading">{{ 'login.reset-password' | translate }}</h1>
      <p class="muted">{{ 'login.reset-password.explanation' | translate }}</p>
      <login-server />
      <login-field
        label="login.newPassword"
        type="password"
        autocomplete="new-password"
        place="password"
        [value]="page.login().password"
        (valueChange)="page.edit({ password: $event })"
      />
      <login-field
        label="login.passwordAgain"
        type="password"
        autocomplete="new-password"
        place="passwordAgain"
        [value]="page.login().passwordAgain"
        (valueChange)="page.edit({ passwordAgain: $event })"
      />
      <label class="choice">
        <input
          #others
          type="checkbox"
          class="check"
          [checked]="page.login().resetOtherDevices"
          (change)="page.edit({ resetOtherDevices: others.checked })"
        />
        {{ 'login.resetOtherDevices' | translate }}
      </label>
      <login-submit label="login.reset-password.action" [ready]="complete" />
      <button class="link" type="button" (click)="page.selectedTab.set('Login')">
        {{ 'login.reset-password.back' | translate }}
      </button>
    </form>
  `,
})
export class LoginPasswordResetComponent {
  protected readonly page = inject(LoginPage);
  protected readonly complete = computed(() => {
    const { password, passwordAgain } = this.page.login();
    return !!this.page.baseUrl() && !!password && !!passwordAgain;
  });
}
