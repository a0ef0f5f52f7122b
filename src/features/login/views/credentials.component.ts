import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';
import { LoginFieldComponent } from './field.component';
import { LoginProvidersComponent } from './providers.component';
import { LoginServerComponent } from './server.component';
import { LoginSubmitComponent } from './submit.component';

/** Server, name and password: all at once in a wide window, one after the other in a narrow one. */
@Component({
  selector: 'login-credentials',
  imports: [
    LoginFieldComponent,
    LoginProvidersComponent,
    LoginServerComponent,
    LoginSubmitComponent,
    TranslatePipe,
  ],
  template: `
    <form class="stack" novalidate (submit)="submit($event)">
      <h1 class="heading">{{ 'login.login' | translate }}</h1>
      <login-server />
      @if (addressFirst()) {
        <login-submit label="login.continue" [ready]="addressKnown" />
      } @else {
        <login-field
          label="login.userName"
          autocomplete="username"
          [value]="page.login().userName"
          (valueChange)="page.edit({ userName: $event })"
        />
        <login-field
          label="login.password"
          type="password"
          autocomplete="current-password"
          place="password"
          [value]="page.login().password"
          (valueChange)="page.edit({ password: $event })"
        />
        @if (page.loginAsSupported) {
          <login-field
            label="login.loginAsUserName"
            [value]="page.login().loginAsUserName"
            (valueChange)="page.edit({ loginAsUserName: $event })"
          />
        }
        <div class="line">
          <label class="choice">
            <input
              #remember
              type="checkbox"
              class="check"
              [checked]="page.login().rememberMe"
              [disabled]="page.processing() || page.unreachable()"
              (change)="page.edit({ rememberMe: remember.checked })"
            />
            {{ 'login.rememberMe' | translate }}
          </label>
          <button class="link push" type="button" (click)="requestPassword()">
            {{ 'login.needHelp.initPassword' | translate }}
          </button>
        </div>
        <login-submit label="login.performLogin" [ready]="complete" />
        <login-providers />
      }
    </form>
  `,
})
export class LoginCredentialsComponent {
  readonly steps = input.required<boolean>();

  protected readonly page = inject(LoginPage);
  protected readonly addressFirst = computed(
    () => this.steps() && this.page.baseUrlRequired && !this.page.validBaseUrl(),
  );
  protected readonly addressKnown = () => !!this.page.baseUrl();
  protected readonly complete = computed(() => {
    const { userName, password } = this.page.login();
    return !!this.page.baseUrl() && !!userName && !!password;
  });

  protected requestPassword(): void {
    const { userName } = this.page.login();
    if (userName) this.page.initPsw.update((request) => ({ ...request, userNameOrEmail: userName }));
    this.page.selectedTab.set('InitPassword');
  }

  protected submit(event: Event): void {
    event.preventDefault();
    if (this.addressFirst()) this.page.acceptBaseUrl();
    else void this.page.onExecuteLogin();
  }
}
