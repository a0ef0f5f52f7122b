import { Component, input } from '@angular/core';
import { AvatarPictureComponent, type PresenceSign } from '../avatar';

/** Colours, type, and what stands in a line of text or of a form. */
@Component({
  selector: 'basic-samples',
  imports: [AvatarPictureComponent],
  templateUrl: './basics.component.html',
  styles: `
    .swatches { display: grid; grid-template-columns: repeat(9, 1fr); gap: var(--space-2); }
    .swatches i { display: block; height: 2.5rem; border-radius: var(--radius-s); border: 1px solid var(--border); }
    .editions { display: grid; grid-template-columns: repeat(5, 1fr); gap: var(--space-4); }
    .editions > div { overflow: hidden; }
    .editions .line { padding: var(--space-2) var(--space-3); }
    .presences { display: grid; grid-template-columns: 1fr 1fr; gap: var(--space-2); }
  `,
})
export class BasicSamplesComponent {
  /** Another brand colour needs the scheme set anew where it begins. */
  readonly scheme = input.required<string>();

  protected readonly colours = [
    ['surface-sunken', 'sunken'],
    ['surface-window', 'window'],
    ['surface', 'surface'],
    ['surface-raised', 'raised'],
    ['ink-base', 'ink'],
    ['accent-solid', 'accent'],
    ['success-solid', 'success'],
    ['warning-solid', 'warning'],
    ['danger-solid', 'danger'],
  ];
  protected readonly editions = [
    { name: 'Petrol', brand: 'oklch(0.52 0.105 222)' },
    { name: 'Kobalt', brand: '#2f55d4' },
    { name: 'Violett', brand: '#7a3fc0' },
    { name: 'Kirsche', brand: '#b3224f' },
    { name: 'Wald', brand: '#2c7a3f' },
  ];
  protected readonly presences: readonly { sign: PresenceSign; who: string; says: string; face?: string }[] =
    [
      { sign: 'online', who: 'Jonas Keller', says: 'Erreichbar', face: 'jonas' },
      { sign: 'chat', who: 'Ruth Abendroth', says: 'Nur im Chat' },
      { sign: 'redirected', who: 'David Okafor', says: 'Umgeleitet' },
      { sign: 'away', who: 'Anna Berg', says: 'Abwesend', face: 'anna' },
      { sign: 'ringing', who: 'Nele Petersen', says: 'Klingelt' },
      { sign: 'busy', who: 'Emil Lindqvist', says: 'Beschäftigt' },
      { sign: 'phone', who: 'Miriam Yılmaz', says: 'Im Gespräch', face: 'miriam' },
      { sign: 'dnd', who: 'Paul Schreiber', says: 'Nicht stören' },
      { sign: 'offline', who: 'Sofia Marković', says: 'Offline' },
    ];
}
