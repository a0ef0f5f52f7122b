import { Component } from '@angular/core';
import { LanguageComponent } from '../../shell/shared/language.component';
import { SettingComponent } from '../shared/setting.component';

@Component({
  selector: 'language-settings',
  imports: [LanguageComponent, SettingComponent],
  template: `
    <ui-setting label="settings.language" hint="settings.language.hint"><language-choice /></ui-setting>
  `,
})
export class LanguageSettingsComponent {}
