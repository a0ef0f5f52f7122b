import { Component, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { PlatformInfo } from '#foundation/contract/client';
import { NotificationService } from '#ui/frame/contract/notifications';
import { downloadInstaller, type InstallerPlatform } from '#ui/frame/shared/installer';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingComponent } from '../shared/setting.component';

/** For those who use a browser where the application would serve them better. */
@Component({
  selector: 'installer-settings',
  imports: [SettingComponent, TranslatePipe],
  template: `
    <ui-setting label="settings.installer" hint="settings.installer.hint">
      <div class="line">
        @for (platform of platforms; track platform) {
          <button class="btn" type="button" (click)="download(platform)">
            <i class="icon icon-download" aria-hidden="true"></i>
            {{ 'settings.installer.' + platform | translate }}
          </button>
        }
      </div>
    </ui-setting>
  `,
  styles: '.line { flex-wrap: wrap; }',
})
export class InstallerComponent {
  private readonly api = inject(ApiClientService);
  private readonly notifications = inject(NotificationService);
  /** A browser doesn't tell the two kinds of Mac apart. */
  protected readonly platforms: readonly InstallerPlatform[] = PlatformInfo.isMac()
    ? ['macarm', 'mac']
    : [PlatformInfo.isWindows() ? 'windows' : 'linux'];

  protected download(platform: InstallerPlatform): Promise<void> {
    return downloadInstaller(this.api.baseUrl, platform, this.notifications);
  }
}
