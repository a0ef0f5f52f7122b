import { Component, DestroyRef, inject, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { OsIntegrationService } from '#host/contract/os-integration';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { bindRequest } from './binding';
import { SettingSwitchComponent } from './setting-controls.component';

const log = getLogger('AutostartSetting');

/** What the system does, which people also change in its own settings, and which it may refuse. */
@Component({
  selector: 'autostart-setting',
  imports: [SettingSwitchComponent, TranslatePipe],
  template: `
    <setting-switch label="settings.autostart" [binding]="autostart" />
    @if (failure(); as reason) {
      <p role="alert">{{ reason | translate }}</p>
    }
  `,
  styles: 'p { color: var(--danger); padding-bottom: var(--space-3); }',
})
export class AutostartSettingComponent {
  private readonly host = inject(OsIntegrationService);
  protected readonly failure = signal<string | undefined>(undefined);
  protected readonly autostart = bindRequest(dataEventToSignal(this.host.autostart), async (on) => {
    this.failure.set(undefined);
    await this.host.autostart.set(on);
    // What is refused at once has to be drawn before it can be taken back.
    await PromiseHelper.delay(0);
  });

  constructor() {
    inject(DestroyRef).onDestroy(this.host.autostartFailure.on((reason) => this.failure.set(reason)));
    log.reason('Ask the system about the autostart', this.host.refresh())();
  }
}
