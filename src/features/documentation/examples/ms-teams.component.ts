import { Component, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';
import { ZipDownloadHelper } from './zip-download';

const log = getLogger('DocuCustomComponent');
const folder = 'assets/base/general/ms-teams';

/** Makes the package by which administrators add the application to Microsoft Teams. */
@Component({
  selector: 'ms-teams',
  imports: [TranslatePipe],
  template: `
    <form class="line" (submit)="$event.preventDefault(); downloadMsTeamsPlugin()">
      @if (isAdministrator) {
        <input
          #field
          class="input"
          [placeholder]="'device.domain' | translate"
          [attr.aria-label]="'device.domain' | translate"
          [value]="domain()"
          (input)="domain.set(field.value.trim())"
        />
      }
      <button class="btn" type="submit" [disabled]="!domain()">
        <i class="icon icon-download" aria-hidden="true"></i>{{ 'docu.ms-teams.download-zip' | translate }}
      </button>
    </form>
  `,
  styles: '.input { max-width: 20rem; }',
})
export class MsTeamsComponent extends ExampleComponent {
  protected readonly isAdministrator = inject(RightsService).hasRight('Administrator');
  protected readonly domain = signal(URL.parse(inject(ApiClientService).baseUrl ?? '')?.host ?? '');

  private readonly notifications = inject(NotificationService);

  protected async downloadMsTeamsPlugin(): Promise<void> {
    try {
      const manifest: unknown = await (await fetch(`${folder}/manifest.json`)).json();
      if (!manifest) throw new Error('Failed to load manifest.json');
      const fill = (_key: string, value: unknown) =>
        typeof value === 'string'
          ? value.replace(/DOMAIN|PRODUCT/g, (name) =>
              name === 'DOMAIN' ? this.domain() : environment.appName,
            )
          : value;
      const data = JSON.stringify(manifest, fill, 2);
      await ZipDownloadHelper.download({
        downloadName: 'ms-teams-plugin.zip',
        assets: ['color.png', 'outline.png'].map((name) => ({ url: `${folder}/${name}`, name })),
        texts: [{ name: 'manifest.json', format: 'txt', data }],
      });
      log.i('MS teams zip download complete')();
    } catch (error) {
      log.reason('MS teams zip download', error, { logNonErrorAsWarn: true })();
      this.notifications.publishError(undefined, { key: 'downloadInfo.fail' });
    }
  }
}
