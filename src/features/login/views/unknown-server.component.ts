import { Component, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { LogoComponent } from '#ui/widgets/logo';
import { TranslatePipe } from '#ui/widgets/translate';

/** Stands before everything else when a link leads to a server that isn't the page's own. */
@Component({
  selector: 'login-unknown-server',
  imports: [LogoComponent, TranslatePipe],
  template: `
    <main class="card stack">
      <logo />
      <h1 class="heading">{{ 'login.unknownServer' | translate }}</h1>
      <p class="card line server">
        <i class="icon icon-warning" aria-hidden="true"></i>
        <strong>{{ host }}</strong>
      </p>
      <p class="muted">{{ 'login.unknownServer.text' | translate }}</p>
      <button class="btn btn-solid" type="button" (click)="stay()">
        {{ 'login.unknownServer.stay' | translate: ownHost }}
      </button>
      <button class="btn" type="button" (click)="login.acceptServer()">
        {{ 'login.unknownServer.accept' | translate }}
      </button>
    </main>
  `,
  styles: `
    :host { display: grid; padding: var(--space-4); }
    main { max-width: 28rem; margin: auto; padding: var(--space-5); }
    .server { padding: var(--space-3); overflow-wrap: anywhere; }
    .icon-warning { color: var(--warning); }
  `,
})
export class LoginUnknownServerComponent {
  readonly url = input.required<string>();

  protected readonly login = inject(LoginService);
  protected readonly ownHost = location.host;

  protected get host(): string {
    return new URL(this.url()).host;
  }

  /** The link has nothing else to say that could be trusted. */
  protected stay(): void {
    history.replaceState(null, '', location.pathname);
    location.reload();
  }
}
