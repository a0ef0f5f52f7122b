import { Component, inject, signal } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { LocalAddressbookService } from '../../../host/contract/local-addressbook-service';
import { shareApp } from '../../call-screens/contract/apps';
import { PresenceService } from '../../people/contract/presence';
import { PresenceStatusIndicatorComponent } from '../../people/shared/presence-indicator.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { nameTestApp } from './name-test-app';
import { TestMenusComponent } from './test-menus.component';
import { TestNotificationsComponent } from './test-notifications.component';

const log = getLogger('MiscTest');

/** What is hard to bring about otherwise. */
@Component({
  selector: 'misc-test',
  imports: [PresenceStatusIndicatorComponent, TestMenusComponent, TestNotificationsComponent],
  template: `
    <h2 class="title">Menus</h2>
    <div class="line">
      <test-menus />
      <button class="btn" type="button" (click)="share('Shared by the test app')">Share a text</button>
    </div>
    <h2 class="title">Notifications</h2>
    <test-notifications />
    <h2 class="title">Own presence</h2>
    <div class="line"><presence-status-indicator [personPresence]="me()" /> {{ me()?.displayName }}</div>
    <h2 class="title">Progress</h2>
    <input #percent type="range" [value]="progress()" (input)="progress.set(+percent.value)" aria-label="Percent" />
    @for (width of ['100%', '225px', '120px']; track width) {
      <progress max="100" [value]="progress()" [style.width]="width"></progress>
    }
    <h2 class="title">Contacts from Microsoft 365</h2>
    <button class="btn" type="button" [disabled]="!addressbooks" (click)="wipeTokens()">Forget the logins</button>
  `,
  styles:
    ':host { display: grid; align-content: start; justify-items: start; gap: var(--space-3); padding: var(--space-4); }',
})
export class MiscTestAppComponent {
  private readonly app = nameTestApp('This and that');
  protected readonly addressbooks = inject(LocalAddressbookService, { optional: true });
  protected readonly me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  protected readonly progress = signal(40);

  protected share(text: string): void {
    void this.app.openAssociatePopup(this.app.elementRef, 'share', shareApp, { text });
  }

  /** The driver drops what it has stored, and asks for a new login. */
  protected async wipeTokens(): Promise<void> {
    const providers = (this.addressbooks?.providers.value ?? []).filter(({ driverName }) =>
      driverName.includes('MsGraph'),
    );
    log.i('Found MS graph providers', providers)();
    for (const { id: providerId } of providers) {
      const config = await this.addressbooks?.loadProviderConfig(providerId);
      if (config)
        await this.addressbooks?.reconfigureProvider(providerId, { ...config, tokenCache: 'delete' });
    }
  }
}
