import { Component, computed, inject } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { LogoutService } from '../../../host/contract/logout';
import { AvatarComponent } from '../../widgets/avatar';
import { TranslatePipe } from '../../widgets/translate';
import { AppRef } from '../contract/layout';
import { dataEventToSignal } from '../contract/signals';

/** Stands where the menu will be: who is logged in, whether the server is there, and the way out. */
@Component({
  selector: 'start-app',
  imports: [AvatarComponent, TranslatePipe],
  template: `
    <header class="line">
      <ui-avatar [name]="name()" [presence]="online() ? 'online' : 'offline'" />
      <strong>{{ name() }}</strong>
      <button class="btn push" type="button" (click)="logOut()">
        <i class="icon icon-logout" aria-hidden="true"></i>{{ 'login.logout' | translate }}
      </button>
    </header>
    <div [class]="online() ? 'banner tone-success' : 'banner tone-warning'" role="status">
      <i [class]="'icon ' + (online() ? 'icon-success' : 'icon-warning')" aria-hidden="true"></i>
      <p>{{ (online() ? 'connection.online' : 'connection.offline') | translate }}</p>
    </div>
  `,
  styles: ':host { display: grid; align-content: start; gap: var(--space-4); padding: var(--space-4); }',
})
export class StartComponent {
  private readonly api = inject(ApiClientService);
  private readonly login = inject(LoginService);
  private readonly guard = inject(LogoutService);

  private readonly user = dataEventToSignal(this.login.user);
  private readonly connection = dataEventToSignal(this.api.onConnectionStatus);
  protected readonly name = computed(() => this.user()?.userDisplayName ?? '');
  protected readonly online = computed(() => !!this.connection()?.online);

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.start', undefined, 'icon-home');
    // Nothing else offers the way out yet.
    app.closeProhibited.set(true);
  }

  protected logOut(): void {
    void this.guard.logout(true, false, 'UnencryptedCache');
  }
}
