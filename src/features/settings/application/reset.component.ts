import { Component, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { OsIntegrationService } from '#host/contract/os-integration';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ReloadHelperService } from '#ui/frame/contract/reload';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingComponent } from '../shared/setting.component';

/** Ways to begin anew when something is wrong on this device. */
@Component({
  selector: 'reset-settings',
  imports: [SettingComponent, TranslatePipe],
  template: `
    <ui-setting label="settings.clear" hint="settings.clear.hint">
      <button class="btn" type="button" (click)="clear()">{{ 'settings.clear.button' | translate }}</button>
    </ui-setting>
    @if (host) {
      <ui-setting label="settings.reset" hint="settings.reset.hint">
        <button class="btn" type="button" (click)="reset()">{{ 'settings.reset.button' | translate }}</button>
      </ui-setting>
    }
  `,
})
export class ResetSettingsComponent {
  protected readonly host = inject(OsIntegrationService, { optional: true });
  private readonly store = inject(SettingsStoreService);
  private readonly reload = inject(ReloadHelperService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);

  protected clear(): void {
    this.runConfirmed('settings.clear', async () => {
      await this.store.clear();
      this.reload.requestReload('ClearCache');
    });
  }

  protected reset(): void {
    this.runConfirmed('settings.reset', () => this.host?.resetAndRestart());
  }

  private runConfirmed(key: string, action: () => Promise<void> | undefined): void {
    const text = (suffix: string) => this.texts.getTranslation(key + suffix);
    const run = async () => {
      const confirmed = await this.dialogs.ask({
        title: text('.question'),
        text: text('.hint'),
        confirm: text('.button'),
        cancel: this.texts.getTranslation('generic.cancel'),
        tone: 'danger',
      });
      if (confirmed) await action();
    };
    run().catch((error) => this.notifications.publishError(error, { key: 'generic.error' }));
  }
}
