import { Component, inject } from '@angular/core';
import { ZoomService } from '../../shell/contract/zoom';
import { ColorSchemeComponent } from '../../shell/shared/color-scheme.component';
import { ZoomComponent } from '../../shell/shared/zoom.component';
import { SettingComponent } from '../shared/setting.component';

@Component({
  selector: 'appearance-settings',
  imports: [ColorSchemeComponent, SettingComponent, ZoomComponent],
  template: `
    <ui-setting label="settings.color-scheme" hint="settings.color-scheme.hint"><color-scheme /></ui-setting>
    @if (zooms) {
      <ui-setting label="settings.zoom"><ui-zoom /></ui-setting>
    }
  `,
})
export class AppearanceComponent {
  protected readonly zooms = inject(ZoomService).supported;
}
