import { Directive, ElementRef, inject, input, untracked } from '@angular/core';
import type { SettingBinding } from './binding';

/** A checkbox or switch that shows a setting and changes it: `<input class="switch" [setting]="sound" />`. */
@Directive({
  selector: 'input[setting]',
  host: {
    type: 'checkbox',
    '[checked]': '!!setting().value()',
    '[attr.aria-busy]': 'setting().processing()',
    '(pointerdown)': 'pressed = !!setting().value()',
    '(pointercancel)': 'pressed = undefined',
    '(keydown)': 'pressed = undefined',
    '(change)': 'change()',
  },
})
export class SettingBoxDirective {
  readonly setting = input.required<SettingBinding<boolean>>();
  private readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  /** What it showed when it was pressed. By the time of the click, what was typed before may have switched it, too. */
  protected pressed: boolean | undefined;

  protected change(): void {
    if (this.pressed !== undefined) this.box.checked = !this.pressed;
    this.pressed = undefined;
    void untracked(this.setting).set(this.box.checked, this.box.ariaLabel);
  }
}
