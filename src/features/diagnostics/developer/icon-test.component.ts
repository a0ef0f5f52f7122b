import { Component, computed, signal, viewChild } from '@angular/core';
import { toggled } from '#foundation/contract/helpers';
import { FoldComponent } from '#ui/widgets/fold';
import { IconPairComponent } from './icon-pair.component';
import { nameTestApp } from './name-test-app';
import { GenericStickyTopbarComponent } from './sticky-topbar.component';

/** Every icon and sign of the style sheet, by the name of its class, and what becomes of the icons elsewhere. */
@Component({
  selector: 'icon-test',
  imports: [FoldComponent, GenericStickyTopbarComponent, IconPairComponent],
  template: `
    <generic-sticky-topbar
      headerTitle="Icons"
      [filterOptions]="sections"
      [(filters)]="open"
      [(searchText)]="searchText"
    >
      <i topbar-icons class="icon icon-palette" aria-hidden="true"></i>
    </generic-sticky-topbar>
    @for (list of found(); track list.name) {
      <button type="button" ui-fold [open]="open().includes(list.name)" (click)="toggle(list.name)">
        {{ list.name }}
      </button>
      @if (open().includes(list.name)) {
        @if (list.name === 'Compared') {
          <label class="line caption">
            By itself, and within
            <select #field class="input" (change)="place.set(field.value)">
              @for (place of places; track place) { <option>{{ place }}</option> }
            </select>
          </label>
        }
        <div class="icons">
          @for (name of list.classes; track name) {
            @if (list.name === 'Compared') {
              <icon-pair [name]="name" [place]="place()" />
            } @else {
              <span class="caption"><i [class]="list.base + ' ' + name" aria-hidden="true"></i>{{ name }}</span>
            }
          }
        </div>
      }
    }
  `,
  styles: `
    :host { display: block; padding: 0 var(--space-4) var(--space-4); }
    label { white-space: nowrap; }
    select { width: auto; }
    .icons { display: grid; grid-template-columns: repeat(auto-fill, minmax(8rem, 1fr)); gap: var(--space-3); padding: var(--space-3) 0; }
    .icons > * { display: grid; align-content: start; justify-items: center; gap: var(--space-1); overflow-wrap: anywhere; }
  `,
})
export class IconTestAppComponent {
  private readonly lists = [
    { name: 'Icons', base: 'icon', classes: classesOf('icon') },
    { name: 'Presence', base: 'presence', classes: classesOf('presence') },
    { name: 'Compared', base: 'icon', classes: classesOf('icon') },
  ];
  protected readonly sections = this.lists.map(({ name }) => ({ label: name, value: name }));
  protected readonly open = signal<readonly string[]>(['Icons', 'Presence']);
  protected readonly searchText = signal('');
  protected readonly found = computed(() =>
    this.lists.map((list) => ({
      ...list,
      classes: list.classes.filter((name) => name.includes(this.searchText().trim().toLowerCase())),
    })),
  );
  protected readonly places = ['btn', 'btn btn-solid', 'btn btn-s', 'menu-item', 'call-tool', 'avatar-pic'];
  protected readonly place = signal('btn');
  private readonly topbar = viewChild.required(GenericStickyTopbarComponent);

  constructor() {
    nameTestApp('Icons');
  }

  focus(preferSearch: boolean): void {
    this.topbar().focus(preferSearch);
  }

  protected toggle(name: string): void {
    this.open.update((open) => toggled(open, name));
  }
}

/** As in `.icon-phone`, in the order of the style sheet; `.icon-s` and the like are sizes. */
function classesOf(base: string): readonly string[] {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  const names = rules.flatMap((rule) =>
    rule instanceof CSSStyleRule
      ? (rule.selectorText.match(new RegExp(`^\\.(${base}-[\\w-]{2,})$`))?.[1] ?? [])
      : [],
  );
  return [...new Set(names)];
}
