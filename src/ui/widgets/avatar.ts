import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from './translate';

/** What the sign at an avatar's corner says; the colour tells whether, the glyph tells why. */
export type PresenceSign =
  'online' | 'chat' | 'redirected' | 'away' | 'ringing' | 'busy' | 'phone' | 'dnd' | 'offline';

/** A person, room or device: a picture, an icon or initials, with the presence if it is known. */
@Component({
  selector: 'ui-avatar',
  imports: [TranslatePipe],
  host: { '[class]': 'classes()' },
  template: `
    <span class="avatar-pic" [style.--h]="hue()">
      @if (image(); as url) {
        <img [src]="url" alt="" />
      } @else if (icon()) {
        <i [class]="'icon icon-' + icon()" aria-hidden="true"></i>
      } @else if (initials(); as letters) {
        <span aria-hidden="true" [attr.data-letters]="letters"></span>
      } @else {
        <i class="icon icon-person" aria-hidden="true"></i>
      }
    </span>
    @if (presence(); as sign) {
      <span
        [class]="'presence presence-' + sign"
        role="img"
        [attr.aria-label]="'presence.' + sign | translate"
      ></span>
    }
  `,
})
export class AvatarPictureComponent {
  readonly name = input('');
  readonly image = input<string>();
  /** An icon in a square stands for what is no person. */
  readonly icon = input<string>();
  readonly presence = input<PresenceSign>();
  readonly size = input<'s' | 'm' | 'l' | 'xl'>();

  protected readonly classes = computed(
    () => `avatar${this.size() ? ` avatar-${this.size()}` : ''}${this.icon() ? ' avatar-square' : ''}`,
  );
  protected readonly initials = computed(() => initialsOf(this.name()));
  protected readonly hue = computed(() => (this.icon() ? undefined : hueOf(this.name())));
}

/** Of somebody who is known by the number alone. */
const phoneNumber = /^\+?[\d\s()/-]{6,}$/;

/** The first letters of the first and the last word. */
export function initialsOf(name: string): string {
  if (phoneNumber.test(name)) return '';
  const words = name.split(/\s+/).filter((word) => /^[\p{L}\p{N}]/u.test(word));
  const first = (word: string | undefined) => [...(word ?? '')][0] ?? '';
  return (first(words[0]) + (words.length > 1 ? first(words.at(-1)) : '')).toLocaleUpperCase();
}

/** The same name has the same colour everywhere. */
function hueOf(name: string): number {
  let hash = 0;
  for (const letter of name) hash = (hash * 31 + (letter.codePointAt(0) ?? 0)) % 360;
  return hash;
}
