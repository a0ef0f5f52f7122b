import { Directive, ElementRef, inject, input, untracked } from '@angular/core';
import type { SettingBinding } from './binding';

/** A checkbox or switch that shows a setting and changes it: `<input class="switch" [setting]="sound" />`. */
@Directive({
  selector: 'input[setting]',
  host: {
    type: 'checkbox',
    '[checked]': '!!setting().value()',
    '[attr.aria-busy]': 'setting().processing()',
    '(change)': 'change()',
  },
})
export class SettingBoxDirective {
  readonly setting = input.required<SettingBinding<boolean>>();
  private readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected change(): void {
    void untracked(this.setting).set(this.box.checked);
  }
}
