import { Component, inject } from '@angular/core';
import { bindSetting } from '../../settings/shared/binding';
import { SettingSwitchComponent } from '../../settings/shared/setting-controls.component';
import { NativeIntegrationService } from '../contract/native-integration';

/** Whether calls ring and run as those of the phone itself. */
@Component({
  selector: 'android-integration',
  imports: [SettingSwitchComponent],
  template: `
    <setting-switch
      label="app.androidIntegration.callIntegration"
      hint="app.androidIntegration.callIntegration.description"
      [binding]="callIntegration"
    />
  `,
})
export class AndroidIntegrationComponent {
  protected readonly callIntegration = bindSetting(inject(NativeIntegrationService).useOsCallIntegration);
}
