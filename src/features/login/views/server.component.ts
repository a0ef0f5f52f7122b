import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { displayUrl, LoginPage } from '../login-page';
import { LoginFieldComponent } from './field.component';

/** The server that gets the password: a field while it is being chosen, then its name. */
@Component({
  selector: 'login-server',
  imports: [TranslatePipe, LoginFieldComponent],
  template: `
    @if (page.baseUrlRequired && !page.validBaseUrl()) {
      <login-field
        label="login.address"
        type="url"
        autocomplete="url"
        place="baseUrl"
        [hint]="page.resolvingThirdParty() ? 'login.address.resolving' : 'login.address.hint'"
        [value]="displayUrl(page.baseUrl())"
        (valueChange)="page.onBaseURLChange(withoutSpaces($event))"
      />
    } @else if (page.baseUrlRequired || elsewhere()) {
      <div class="card line server">
        <i
          [class]="'icon ' + sign()"
          aria-hidden="true"
        ></i>
        <div class="row-main grow">
          <span class="row-name" [title]="page.host()">{{ page.host() }}</span>
          <small>{{ text() | translate }}</small>
        </div>
        @if (page.baseUrlRequired) {
          <button class="btn btn-quiet btn-s" type="button" (click)="page.validBaseUrl.set(false)">
            {{ 'login.domain.change' | translate }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    .server { padding: var(--space-2) var(--space-2) var(--space-2) var(--space-3); }
    .ok { color: var(--success); }
    .error { color: var(--danger); }
    .warning { color: var(--warning); }
  `,
})
export class LoginServerComponent {
  protected readonly page = inject(LoginPage);
  protected readonly displayUrl = displayUrl;
  /** A link can name any server: whoever types a password has to see which one it is. */
  protected readonly elsewhere = computed(() => !!this.page.host() && this.page.host() !== location.host);

  protected readonly sign = computed(() => {
    if (this.page.connectionFailed()) return 'icon-error error';
    return this.page.baseUrlRequired ? 'icon-success ok' : 'icon-warning warning';
  });
  protected readonly text = computed(() => {
    // One that is too old has answered.
    if (this.page.errors().some(({ key }) => key === 'login.connectionFailed')) return 'login.server.away';
    return this.page.baseUrlRequired ? 'login.server' : 'login.server.elsewhere';
  });

  protected withoutSpaces(text: string): string {
    return text.replace(/\s+/g, '');
  }
}
