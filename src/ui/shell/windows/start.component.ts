import { Component, computed, inject } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { LogoutService } from '../../../host/contract/logout';
import { AvatarComponent } from '../../widgets/avatar';
import { ProductComponent } from '../../widgets/product';
import { TranslatePipe } from '../../widgets/translate';
import { dataEventToSignal } from '../contract/signals';
import { ColleaguesComponent } from './colleagues.component';

/** Stands where the application's frame will be: who is logged in, and whether the server is there. */
@Component({
  selector: 'start-app',
  imports: [AvatarComponent, ColleaguesComponent, ProductComponent, TranslatePipe],
  template: `
    <header class="topbar ink">
      <div class="line">
        <ui-avatar [name]="name()" [presence]="online() ? 'online' : 'offline'" />
        <strong>{{ name() }}</strong>
      </div>
      <span></span>
      <div class="line">
        <ui-product />
        <button class="btn btn-quiet" type="button" (click)="logOut()">
          <i class="icon icon-logout" aria-hidden="true"></i>{{ 'login.logout' | translate }}
        </button>
      </div>
    </header>
    <main class="empty">
      <div [class]="online() ? 'banner tone-success' : 'banner tone-warning'" role="status">
        <i [class]="'icon ' + (online() ? 'icon-success' : 'icon-warning')" aria-hidden="true"></i>
        <p>{{ (online() ? 'connection.online' : 'connection.offline') | translate }}</p>
      </div>
      <app-colleagues />
    </main>
  `,
})
export class StartComponent {
  private readonly api = inject(ApiClientService);
  private readonly login = inject(LoginService);
  private readonly guard = inject(LogoutService);

  private readonly user = dataEventToSignal(this.login.user);
  private readonly connection = dataEventToSignal(this.api.onConnectionStatus);
  protected readonly name = computed(() => this.user()?.userDisplayName ?? '');
  protected readonly online = computed(() => !!this.connection()?.online);

  protected logOut(): void {
    void this.guard.logout(true, false, 'UnencryptedCache');
  }
}
