import { Component } from '@angular/core';
import { LanguageSelectionComponent } from '#ui/frame/shared/language-selection.component';
import { SettingComponent } from '../shared/setting.component';

@Component({
  selector: 'language-settings',
  imports: [LanguageSelectionComponent, SettingComponent],
  template: `
    <ui-setting label="settings.language" hint="settings.language.hint"><language-selection /></ui-setting>
  `,
})
export class LanguageSettingsComponent {}
