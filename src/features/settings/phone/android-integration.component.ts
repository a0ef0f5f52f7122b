import { Component, inject } from '@angular/core';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { bindSetting } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

/** Whether the phone treats our calls like its own. */
@Component({
  selector: 'android-integration',
  imports: [SettingSwitchComponent],
  template:
    '<setting-switch label="settings.integration" hint="settings.integration.hint" [binding]="usesPhone" />',
})
export class AndroidIntegrationComponent {
  protected readonly usesPhone = bindSetting(inject(NativeIntegrationService).useOsCallIntegration);
}
