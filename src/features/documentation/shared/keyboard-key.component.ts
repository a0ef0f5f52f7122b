import { Component, computed, input } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';

/** The same everywhere, or one for each kind of keyboard. */
export type KeyCap = string | Readonly<Partial<Record<'mac' | 'linux' | 'win', string>>>;

const ofThisSystem = (cap: KeyCap | undefined) =>
  typeof cap === 'object'
    ? cap[PlatformInfo.isMac() ? 'mac' : PlatformInfo.isLinux() ? 'linux' : 'win']
    : cap;

/** A key as it looks on the keyboard. */
@Component({
  selector: 'keyboard-key',
  template: `
    <kbd>
      @if (icon(); as icon) { <i [class]="'icon icon-s ' + icon" aria-hidden="true"></i> }
      {{ text() }}
    </kbd>
  `,
})
export class KeyboardKeyComponent {
  readonly label = input<KeyCap>();
  readonly iconCssClass = input<KeyCap>();

  protected readonly text = computed(() => ofThisSystem(this.label()));
  protected readonly icon = computed(() => ofThisSystem(this.iconCssClass()));
}
