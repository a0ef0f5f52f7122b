import { Component, signal } from '@angular/core';
import { toggled } from '../../../foundation/contract/helpers';
import { FoldComponent } from '../../widgets/fold';
import { nameTestApp } from './name-test-app';

/** Every icon and sign of the style sheet, by the name of its class. */
@Component({
  selector: 'icon-test',
  imports: [FoldComponent],
  template: `
    @for (list of lists; track list.name) {
      <button type="button" ui-fold [open]="!closed().includes(list.name)" (click)="toggle(list.name)">
        {{ list.name }}
      </button>
      @if (!closed().includes(list.name)) {
        <div class="icons">
          @for (name of list.classes; track name) {
            <span class="caption"><i [class]="list.base + ' ' + name" aria-hidden="true"></i>{{ name }}</span>
          }
        </div>
      }
    }
  `,
  styles: `
    :host { display: block; padding: var(--space-4); }
    .icons { display: grid; grid-template-columns: repeat(auto-fill, minmax(8rem, 1fr)); gap: var(--space-3); padding: var(--space-3) 0; }
    span { display: grid; align-content: start; justify-items: center; gap: var(--space-1); overflow-wrap: anywhere; }
  `,
})
export class IconTestAppComponent {
  protected readonly lists = [
    { name: 'Icons', base: 'icon', classes: classesOf('icon') },
    { name: 'Presence', base: 'presence', classes: classesOf('presence') },
  ];
  protected readonly closed = signal<readonly string[]>([]);

  constructor() {
    nameTestApp('Icons');
  }

  protected toggle(name: string): void {
    this.closed.update((closed) => toggled(closed, name));
  }
}

/** As in `.icon-phone`, in the order of the style sheet. */
function classesOf(base: string): readonly string[] {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  const names = rules.flatMap((rule) =>
    rule instanceof CSSStyleRule
      ? (rule.selectorText.match(new RegExp(`^\\.(${base}-[\\w-]+)$`))?.[1] ?? [])
      : [],
  );
  return [...new Set(names)];
}
