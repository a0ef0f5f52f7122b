import { Component } from '@angular/core';
import { LoginFormComponent } from './shared/login-form.component';

/** For developers: the login and the second factor, light and dark, side by side. */
@Component({
  selector: 'login-samples',
  imports: [LoginFormComponent],
  template: `
    @for (scheme of ['lightMode', 'darkMode']; track scheme) {
      <main [class]="scheme">
        <login-form-sample />
        <login-form-sample mobile mfa [welcome]="false" />
      </main>
    }
  `,
  styles: `
    :host { display: grid; grid-template-columns: 1fr 1fr; height: 100%; overflow: auto; }
    main { display: grid; gap: var(--space-5); place-content: center; background: var(--surface-window); }
  `,
})
export class LoginSamplesComponent {}
