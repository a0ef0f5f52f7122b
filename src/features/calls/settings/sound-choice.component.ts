import { Component, computed, input } from '@angular/core';
import type { SettingBinding } from '#features/settings/shared/binding';
import { SettingNameComponent } from '#features/settings/shared/setting.component';
import type { SettingOption } from '#features/settings/shared/setting-controls.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { PreviewButtonComponent } from './preview-button.component';
import type { SoundPreview } from './sounds';

/** Which sound is played, with a button to hear it. */
@Component({
  selector: 'sound-choice',
  imports: [PreviewButtonComponent, SettingNameComponent, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" [text]="text()" [problem]="binding().problem?.()">
      <ng-content select="[picture]" />
    </setting-name>
    <div class="line">
      <span class="select">
        <select
          #list
          class="input"
          [attr.aria-label]="text() ?? (label() | translate)"
          (change)="binding().set(list.value)"
        >
          @for (option of offered(); track option.value) {
            <option [value]="option.value" [selected]="option.value === binding().value()">
              {{ option.labelKey ? (option.labelKey | translate) : option.label }}
            </option>
          }
        </select>
        <i class="icon icon-chevron-down" aria-hidden="true"></i>
      </span>
      <preview-button [preview]="preview()" [file]="binding().value() ?? ''" [volume]="volume()" />
      <ng-content />
    </div>
  `,
  styles: '.select { width: 11rem; }',
})
export class SoundChoiceComponent {
  /** The key of a text, or ready text. */
  readonly label = input('');
  readonly text = input<string>();
  readonly options = input.required<readonly SettingOption<string>[]>();
  readonly binding = input.required<SettingBinding<string>>();
  readonly preview = input.required<SoundPreview>();
  readonly volume = input(100);

  /** A sound that is no longer there stays to be seen, as it is what is set. */
  protected readonly offered = computed(() => {
    const value = this.binding().value();
    const isKnown = !value || this.options().some((option) => option.value === value);
    return isKnown ? this.options() : [{ value, labelKey: 'settings.sound.gone' }, ...this.options()];
  });
}
