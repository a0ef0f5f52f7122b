import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';
import { LoginFieldComponent } from './field.component';
import { LoginServerComponent } from './server.component';
import { LoginSubmitComponent } from './submit.component';

/** For a first or forgotten password, which comes by mail. */
@Component({
  selector: 'login-initial-password',
  imports: [LoginFieldComponent, LoginServerComponent, LoginSubmitComponent, TranslatePipe],
  template: `
    <form class="stack" novalidate (submit)="$event.preventDefault(); page.onExecuteInitPassword()">
      <h1 class="heading">{{ 'login.initPassword' | translate }}</h1>
      @if (page.initPsw().initExecuted) {
        <div class="banner tone-success" role="status">
          <i class="icon icon-success" aria-hidden="true"></i>
          <div>
            <strong>{{ 'login.initPasswordExecuted' | translate }}</strong>
            <p>{{ 'login.initPasswordExecutedInfo' | translate }}</p>
          </div>
        </div>
      } @else {
        <p class="muted">
          {{ 'login.initPasswordPrompt.1' | translate }} {{ 'login.initPasswordPrompt.2' | translate }}
        </p>
        <login-server />
        <login-field
          label="login.userNameOrEmail"
          autocomplete="username"
          [value]="page.initPsw().userNameOrEmail"
          (valueChange)="page.initPsw.set({ userNameOrEmail: $event, initExecuted: false, initPasswordFailed: false })"
        />
        @if (page.initPsw().initPasswordFailed) {
          <div class="banner tone-danger" role="alert">
            <i class="icon icon-error" aria-hidden="true"></i>
            <p>{{ 'login.initPasswordFailed' | translate }}</p>
          </div>
        }
        <login-submit label="login.initPassword" [ready]="named" [repeatable]="true" />
        <p class="muted caption">{{ 'login.initPassword.help' | translate }}</p>
      }
      <button class="link" type="button" (click)="page.selectedTab.set('Login')">
        {{ 'login.login.tab' | translate }}
      </button>
    </form>
  `,
})
export class LoginInitialPasswordComponent {
  protected readonly page = inject(LoginPage);
  protected readonly named = () => !!this.page.initPsw().userNameOrEmail;

  /** An older answer is over: whoever comes again had mistyped the address, or has got no mail. */
  constructor() {
    const unanswered = { initExecuted: false, initPasswordFailed: false };
    this.page.initPsw.update((request) => ({ ...request, ...unanswered }));
  }
}
