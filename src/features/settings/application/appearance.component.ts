import { Component, computed, inject } from '@angular/core';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { ZoomService } from '#ui/frame/contract/zoom';
import { ColorSchemeComponent } from '#ui/frame/shared/color-scheme.component';
import { ZoomComponent } from '#ui/frame/shared/zoom.component';
import { statusPopupCallCenterMode } from '../contract/status-popup';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { bindStored } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

@Component({
  selector: 'appearance-settings',
  imports: [ColorSchemeComponent, SettingComponent, SettingSwitchComponent, ZoomComponent],
  template: `
    <ui-setting label="settings.color-scheme" hint="settings.color-scheme.hint"><color-scheme /></ui-setting>
    @if (zooms) {
      <ui-setting label="settings.zoom"><ui-zoom /></ui-setting>
    }
    @if (hasTeams() && !isSimple()) {
      <setting-switch
        label="settings.statusPopupCallCenterMode"
        hint="settings.statusPopupCallCenterMode.hint"
        storage="Server"
        [binding]="callCenter"
      />
    }
  `,
})
export class AppearanceComponent {
  protected readonly zooms = inject(ZoomService).supported;
  protected readonly isSimple = dataEventToSignal(inject(UiModeService).simpleUi);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly hasTeams = computed(() => !!this.telephony()?.teamInfos?.length);
  protected readonly callCenter = bindStored(statusPopupCallCenterMode);
}
