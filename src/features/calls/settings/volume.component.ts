import { Component, input } from '@angular/core';
import type { SettingBinding } from '#features/settings/shared/binding';
import { SettingNameComponent } from '#features/settings/shared/setting.component';
import { TranslatePipe } from '#ui/widgets/translate';

/** How loud something is. */
@Component({
  selector: 'volume-setting',
  imports: [SettingNameComponent, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" />
    <input
      type="range"
      min="1"
      max="100"
      #range
      [attr.aria-label]="label() | translate"
      [value]="binding().value()"
      (change)="binding().set(range.valueAsNumber)"
    />
  `,
})
export class VolumeComponent {
  /** The key of a text. */
  readonly label = input.required<string>();
  readonly binding = input.required<SettingBinding<number>>();
}
