import { Component, computed, input, untracked } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingsStorageLocation } from './contract/sections';
import type { SettingBinding } from './shared/binding';
import { SettingNameComponent } from './shared/setting.component';

const msecs = { seconds: 1000, minutes: 60_000 } as const;

/** How long something takes, typed in seconds or minutes and stored in milliseconds. */
@Component({
  selector: 'setting-duration',
  imports: [SettingNameComponent, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" [hint]="hint()" [storage]="storage()" [problem]="binding().problem?.()" />
    <span class="line">
      <input
        #field
        class="input num"
        type="number"
        [min]="min()"
        [attr.aria-label]="label() | translate"
        [attr.aria-busy]="binding().processing()"
        [value]="shown() ?? ''"
        (change)="store(field)"
      />
      {{ 'unit.' + unit() | translate: shown() }}
    </span>
  `,
  styles: '.input { width: 5rem; }',
})
export class SettingDurationComponent {
  /** Keys of texts. */
  readonly label = input.required<string>();
  readonly hint = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  readonly unit = input<keyof typeof msecs>('seconds');
  readonly min = input(1);
  readonly binding = input.required<SettingBinding<number>>();

  protected readonly shown = computed(() => {
    const value = this.binding().value();
    return value === undefined ? undefined : value / msecs[this.unit()];
  });

  protected store(field: HTMLInputElement): void {
    const typed = field.valueAsNumber;
    if (typed >= this.min()) void untracked(this.binding).set(Math.round(typed * msecs[this.unit()]));
    else field.value = String(this.shown() ?? '');
  }
}
