import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { type AppDarkMode, AppSettingsService } from '../contract/app-settings';
import { dataEventToSignal } from '../contract/signals';

/** Light, dark, or as the system has it. */
@Component({
  selector: 'color-scheme',
  imports: [TranslatePipe],
  template: `
    <fieldset class="segments" [attr.aria-label]="'welcome.screen.color' | translate">
      @for (scheme of schemes; track scheme) {
        <button type="button" [attr.aria-pressed]="scheme === chosen()" (click)="chosen.set(scheme)">
          {{ 'color-scheme.' + scheme | translate }}
        </button>
      }
    </fieldset>
  `,
})
export class ColorSchemeComponent {
  protected readonly schemes: readonly AppDarkMode[] = ['Default', 'Light', 'Dark'];
  protected readonly chosen = dataEventToSignal(inject(AppSettingsService).appDarkMode);
}
