import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';
import { LoginServerComponent } from './server.component';
import { LoginSubmitComponent } from './submit.component';

/** Lets in whoever came with an invitation. */
@Component({
  selector: 'login-guest',
  imports: [LoginServerComponent, LoginSubmitComponent, TranslatePipe],
  template: `
    <form class="stack" (submit)="$event.preventDefault(); page.loginGuest()">
      <h1 class="heading">{{ 'login.guest' | translate }}</h1>
      <p class="muted">{{ 'login.guest.explanation' | translate }}</p>
      <login-server />
      <login-submit label="login.guest.action" />
    </form>
  `,
})
export class LoginGuestComponent {
  protected readonly page = inject(LoginPage);
}
