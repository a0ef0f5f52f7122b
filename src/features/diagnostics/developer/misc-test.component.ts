import { Component, DestroyRef, inject, signal } from '@angular/core';
import { shareApp } from '#features/call-screens/contract/apps';
import { getLogger } from '#foundation/contract/logging';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { nameTestApp } from './name-test-app';
import { TestButtonsComponent } from './test-buttons.component';
import { TestMenusComponent } from './test-menus.component';
import { TestNotificationsComponent } from './test-notifications.component';
import { TestPresenceComponent } from './test-presence.component';

const log = getLogger('MiscTest');

/** What is hard to bring about otherwise. */
@Component({
  selector: 'misc-test',
  imports: [
    PopupAnchorDirective,
    TestButtonsComponent,
    TestMenusComponent,
    TestNotificationsComponent,
    TestPresenceComponent,
  ],
  template: `
    <h2 class="title">Menus</h2>
    <div class="line">
      <test-menus />
      @for (menu of shareMenus; track menu.name) {
        <button class="btn" type="button" [clickPopup]="menu.popup">{{ menu.name }}</button>
      }
    </div>
    <h2 class="title">Notifications</h2>
    <test-notifications />
    <h2 class="title">Own presence</h2>
    <test-presence />
    <h2 class="title">Gauges</h2>
    <div class="line">
      <label class="choice">
        <input #timer type="checkbox" class="check" (change)="runTimer(timer.checked)" /> Use timer
      </label>
      <label class="line">
        Manual Value
        <input #percent class="input" type="number" min="0" max="100" [value]="progress()" (input)="progress.set(+percent.value)" />
      </label>
    </div>
    @for (width of ['100%', '225px', '120px']; track width) {
      <progress max="100" [value]="progress()" [style.width]="width"></progress>
    }
    <h2 class="title">Buttons</h2>
    <test-buttons />
    <h2 class="title">Contacts from Microsoft 365</h2>
    <button class="btn" type="button" [disabled]="!addressbooks" (click)="wipeTokens()">Forget the logins</button>
  `,
  styles: `
    :host { display: grid; align-content: start; justify-items: start; gap: var(--space-3); padding: var(--space-4); }
    .line { flex-wrap: wrap; }
  `,
})
export class MiscTestAppComponent {
  protected readonly addressbooks = inject(LocalAddressbookService, { optional: true });
  protected readonly progress = signal(40);
  protected readonly shareMenus: readonly { name: string; popup: PopupSettings }[] = [
    { name: 'Share a text', popup: share('Shared by the test app') },
    {
      name: 'Share a text, kept open by a second click',
      popup: { ...share('Shared by the second menu'), doubleClickAction: () => true },
    },
  ];

  private timer?: ReturnType<typeof setInterval>;

  constructor() {
    nameTestApp('This and that');
    inject(DestroyRef).onDestroy(() => clearInterval(this.timer));
  }

  protected runTimer(runs: boolean): void {
    clearInterval(this.timer);
    if (runs) this.timer = setInterval(() => this.progress.update((value) => (value + 1) % 101), 100);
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

const share = (text: string): PopupSettings => ({ info: () => ({ type: shareApp, settings: { text } }) });
