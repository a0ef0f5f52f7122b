import { Component } from '@angular/core';
import { ColorSchemeComponent } from '../../shell/shared/color-scheme.component';
import { LanguageComponent } from '../../shell/shared/language.component';
import { SettingComponent } from '../shared/setting.component';

@Component({
  selector: 'appearance-settings',
  imports: [ColorSchemeComponent, LanguageComponent, SettingComponent],
  template: `
    <ui-setting label="settings.language" hint="settings.language.hint"><language-choice /></ui-setting>
    <ui-setting label="settings.color-scheme" hint="settings.color-scheme.hint"><color-scheme /></ui-setting>
  `,
})
export class AppearanceComponent {}
