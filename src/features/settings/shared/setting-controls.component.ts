import { booleanAttribute, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingsStorageLocation } from '../contract/sections';
import type { SettingBinding } from './binding';
import { SettingNameComponent } from './setting.component';
import { SettingBoxDirective } from './setting-box.directive';

/** A setting that is on or off. */
@Component({
  selector: 'setting-switch',
  imports: [SettingBoxDirective, SettingNameComponent, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name
      [label]="label()"
      [hint]="hint()"
      [text]="text()"
      [note]="note()"
      [storage]="storage()"
      [changed]="!!binding().changed?.()"
      [problem]="binding().problem?.()"
      (click)="box.click()"
    />
    <input
      #box
      class="switch"
      role="switch"
      [setting]="binding()"
      [attr.aria-label]="text() ?? (label() | translate)"
      [disabled]="disabled()"
    />
  `,
})
export class SettingSwitchComponent {
  /** Keys of texts. */
  readonly label = input('');
  readonly hint = input<string>();
  /** In place of the two, such as the name of a device. */
  readonly text = input<string>();
  readonly note = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  readonly binding = input.required<SettingBinding<boolean>>();
  readonly disabled = input(false);
}

export interface SettingOption<T> {
  readonly value: T;
  /** The key of a text, or ready text. */
  readonly labelKey?: string;
  readonly label?: string;
  /** The style class of an icon. */
  readonly icon?: string;
}

/** Options whose labels stand under their names: "presence.view.Table". */
export const namedOptions = <T extends string>(prefix: string, ...values: readonly T[]) =>
  values.map((value) => ({ value, labelKey: `${prefix}.${value}` }));

/** Beyond that, names no longer stand beside each other. */
const mostSegments = 3;

/** A setting with one of several values: few stand side by side, many in a list. */
@Component({
  selector: 'setting-choice',
  imports: [SettingNameComponent, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name
      [label]="label()"
      [hint]="hint()"
      [storage]="storage()"
      [changed]="!!binding().changed?.()"
      [problem]="binding().problem?.()"
      [more]="more()"
    />
    @if (asList() || (options().length > mostSegments && !asButtons())) {
      <span class="line">
        @if (options()[selected()]?.icon; as icon) { <i [class]="'icon muted ' + icon" aria-hidden="true"></i> }
        <span class="select">
          <select
            class="input"
            #list
            [attr.aria-label]="label() | translate"
            [attr.aria-busy]="binding().processing()"
            [disabled]="disabled()"
            (change)="choose(list.selectedIndex, list.ariaLabel)"
          >
            @for (option of options(); track $index) {
              <option [selected]="$index === selected()">
                {{ option.labelKey ? (option.labelKey | translate) : option.label }}
              </option>
            }
            @if (selected() < 0) {
              <option disabled [selected]="true">{{ binding().value() ? (missing() | translate) : '' }}</option>
            }
          </select>
          <i class="icon icon-chevron-down" aria-hidden="true"></i>
        </span>
      </span>
    } @else {
      <fieldset
        #group
        class="segments"
        [attr.aria-label]="label() | translate"
        [attr.aria-busy]="binding().processing()"
        [disabled]="disabled()"
      >
        @for (option of options(); track $index) {
          <button type="button" [attr.aria-pressed]="$index === selected()" (click)="choose($index, group.ariaLabel)">
            @if (option.icon; as icon) { <i [class]="'icon icon-s ' + icon" aria-hidden="true"></i> }
            {{ option.labelKey ? (option.labelKey | translate) : option.label }}
          </button>
        }
      </fieldset>
    }
  `,
  styles: '.select { width: 15rem; } .line { max-width: 100%; }',
})
export class SettingChoiceComponent<T> {
  /** Keys of texts. */
  readonly label = input.required<string>();
  readonly hint = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  /** Names that may be long, such as those of devices, stand in a list however few they are. */
  readonly asList = input(false, { transform: booleanAttribute });
  /** What people switch often is one click away, however many there are. */
  readonly asButtons = input(false, { transform: booleanAttribute });
  readonly options = input.required<readonly SettingOption<T>[]>();
  /** The key of what stands for a choice that is no longer offered, such as an unplugged device. */
  readonly missing = input('settings.choice.missing');
  readonly binding = input.required<SettingBinding<T>>();
  readonly disabled = input(false);
  /** What a press on the name opens. */
  readonly more = input<() => void>();

  protected readonly mostSegments = mostSegments;
  protected readonly selected = computed(() => {
    const value = this.binding().value();
    return this.options().findIndex((option) => option.value === value);
  });

  protected choose(index: number, name: string | null): void {
    const option = this.options()[index];
    if (option) void this.binding().set(option.value, name);
  }
}
