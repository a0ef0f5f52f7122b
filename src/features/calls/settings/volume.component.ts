import { Component, input, linkedSignal, output } from '@angular/core';
import type { SettingBinding } from '#features/settings/shared/binding';
import { SettingNameComponent } from '#features/settings/shared/setting.component';
import { TranslatePipe } from '#ui/widgets/translate';

/** From 1 to 100; what is chosen counts when the slider is let go. */
@Component({
  selector: 'volume-slider',
  host: { class: 'line' },
  template: `
    <input
      #range
      type="range"
      min="1"
      max="100"
      [attr.aria-label]="label()"
      [value]="value()"
      (input)="shown.set(range.valueAsNumber)"
      (change)="chosen.emit(range.valueAsNumber)"
    />
    <span class="num muted" aria-hidden="true">{{ shown() }}</span>
  `,
  styles: `
    :host { --gap: var(--space-2); }
    input { flex: 0 1 8rem; min-width: 5rem; }
    span { width: 3ch; }
  `,
})
export class VolumeSliderComponent {
  readonly label = input.required<string>();
  readonly value = input.required<number>();
  readonly chosen = output<number>();
  protected readonly shown = linkedSignal(() => this.value());
}

/** How loud something is. */
@Component({
  selector: 'volume-setting',
  imports: [SettingNameComponent, TranslatePipe, VolumeSliderComponent],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" />
    <volume-slider
      [label]="label() | translate"
      [value]="binding().value() ?? 100"
      (chosen)="binding().set($event)"
    />
  `,
})
export class VolumeComponent {
  /** The key of a text. */
  readonly label = input.required<string>();
  readonly binding = input.required<SettingBinding<number>>();
}
