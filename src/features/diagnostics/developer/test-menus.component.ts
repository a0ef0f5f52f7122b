import { CdkMenu, CdkMenuItem, CdkMenuItemCheckbox, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, linkedSignal, signal, type WritableSignal } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

interface TestItem {
  readonly text: string;
  readonly icon?: string;
  readonly emoji?: string;
  readonly key?: string;
  readonly active?: boolean;
  readonly disabled?: boolean;
  readonly tone?: string;
}

interface RangeItem {
  readonly text: string;
  readonly value: WritableSignal<number>;
  readonly max?: number;
  readonly percent?: boolean;
  readonly icon?: string;
  readonly disabled?: boolean;
}

interface BoolItem {
  readonly text: string;
  readonly value: WritableSignal<boolean>;
  readonly on: string;
  readonly off?: string;
  readonly key?: string;
  readonly disabled?: boolean;
}

const states = [{}, { active: true }, { disabled: true }, { active: true, disabled: true }];

const actions: readonly (TestItem | undefined)[] = [
  ...states.map((state) => ({ text: `Action ${Object.keys(state).join(' ') || 'basic'}`, ...state })),
  ...states.flatMap((state) => [
    undefined,
    { text: 'With icon', icon: 'icon-persons', ...state },
    { text: 'With emoji', emoji: '🍌', ...state },
    { text: 'With mnemonic', key: 'w', ...state },
    { text: 'Search', icon: 'icon-search', key: 'F3', ...state },
    { text: 'Help', emoji: '🔎', key: 'F1', ...state },
  ]),
];

const texts: readonly TestItem[] = [
  { text: 'Basic text' },
  { text: 'Basic text with icon', icon: 'icon-chat' },
  { text: 'Basic text with icon and a tone', icon: 'icon-chat', tone: 'tone-danger' },
  { text: 'Basic text with emoji', emoji: '⚠️' },
  { text: 'Basic text that is way too long for the space allowed, and is cut where the menu ends' },
];

/** Every kind of item that a menu can have, in each of its states. */
@Component({
  selector: 'test-menus',
  imports: [CdkMenu, CdkMenuItem, CdkMenuItemCheckbox, CdkMenuTrigger, TranslatePipe],
  template: `
    <button class="btn" type="button" [cdkMenuTriggerFor]="root">Context menu test</button>
    <ng-template #root>
      <div class="popup menu" cdkMenu>
        @for (
          menu of [
            { name: 'test text', content: textMenu },
            { name: 'test actions', content: actionMenu },
            { name: 'test ranges', content: rangeMenu },
            { name: 'test bool', content: boolMenu },
          ];
          track menu.name
        ) {
          <button class="menu-item" type="button" cdkMenuItem [cdkMenuTriggerFor]="menu.content">
            {{ menu.name }} <i class="icon icon-s icon-chevron-right end"></i>
          </button>
        }
      </div>
    </ng-template>
    <ng-template #textMenu>
      <div class="popup menu" cdkMenu>
        @for (item of texts; track item.text) {
          <div [class]="'menu-item ' + (item.tone ?? '')" [title]="item.text">
            @if (item.icon; as icon) { <i [class]="'icon ' + icon"></i> }
            {{ item.emoji }} <span class="cut">{{ item.text }}</span>
          </div>
        }
      </div>
    </ng-template>
    <ng-template #actionMenu>
      <div class="popup menu" cdkMenu>
        <input
          #term
          class="input"
          type="search"
          [placeholder]="'generic.search' | translate"
          [attr.aria-label]="'generic.search' | translate"
          (input)="search.set(term.value)"
          (keydown)="$event.stopPropagation()"
        />
        @for (item of found(); track $index) {
          @if (item) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItem
              [cdkMenuItemDisabled]="!!item.disabled"
              [attr.aria-current]="item.active || null"
            >
              @if (item.icon; as icon) { <i [class]="'icon ' + icon"></i> }
              {{ item.emoji }} {{ item.text }}
              @if (item.key; as key) { <kbd>{{ key }}</kbd> }
            </button>
          } @else {
            <div class="menu-sep"></div>
          }
        } @empty {
          <div class="menu-item">{{ 'generic.noResults' | translate }}</div>
        }
      </div>
    </ng-template>
    <ng-template #rangeMenu>
      <div class="popup menu" cdkMenu>
        @for (range of ranges; track $index) {
          <label class="menu-item">
            @if (range.icon; as icon) { <i [class]="'icon ' + icon"></i> }
            {{ range.text }}
            <input
              #slider
              type="range"
              [attr.aria-label]="range.text || 'icon only'"
              [max]="range.max ?? 100"
              [disabled]="!!range.disabled"
              [value]="range.value()"
              (input)="range.value.set(+slider.value)"
            />
            <span class="num end">{{ range.value() }}{{ range.percent ? ' %' : '' }}</span>
          </label>
        }
      </div>
    </ng-template>
    <ng-template #boolMenu>
      <div class="popup menu" cdkMenu>
        @for (item of bools; track $index) {
          <button
            class="menu-item"
            type="button"
            cdkMenuItemCheckbox
            [cdkMenuItemChecked]="item.value()"
            [cdkMenuItemDisabled]="!!item.disabled"
            (cdkMenuItemTriggered)="item.value.set(!item.value())"
          >
            @if (item.value() ? item.on : item.off; as icon) { <i [class]="'icon ' + icon"></i> }
            {{ item.text }}
            @if (item.key; as key) { <kbd>{{ key }}</kbd> }
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: '.menu { max-width: 24rem; }',
})
export class TestMenusComponent {
  private readonly rangeValue1 = signal(50);
  private readonly rangeValue2 = signal(20);
  private readonly rangeLargeValue = signal(120);
  private readonly testBoolMenu1 = signal(false);
  private readonly testBoolMenu2 = signal(true);

  protected readonly texts = texts;
  protected readonly search = signal<string | undefined>(undefined);
  /** A pattern that is not complete yet leaves what it has found so far. */
  protected readonly found = linkedSignal<string | undefined, typeof actions>({
    source: this.search,
    computation: (term, previous) => {
      if (term === undefined) return actions;
      try {
        const pattern = new RegExp(term);
        return actions.filter((item) => item && pattern.test(item.text));
      } catch {
        return previous?.value ?? actions;
      }
    },
  });
  protected readonly ranges: readonly RangeItem[] = [
    { text: 'test range', value: this.rangeValue1 },
    { text: 'Large value range', value: this.rangeLargeValue, max: 200 },
    { text: 'Large value range Percent', value: this.rangeLargeValue, max: 200, percent: true },
    { text: '', value: this.rangeValue1, icon: 'icon-speaker' },
    { text: 'test range', value: this.rangeValue1, disabled: true },
    { text: 'With icon', value: this.rangeValue2, icon: 'icon-speaker' },
    { text: '😱 With emoji', value: this.rangeLargeValue, max: 200, disabled: true },
  ];
  private readonly check = { on: 'icon-check' };
  private readonly sound = { on: 'icon-speaker-off', off: 'icon-speaker' };
  protected readonly bools: readonly BoolItem[] = [
    { text: 'bool test 1', value: this.testBoolMenu1, ...this.check },
    { text: 'bool test 2', value: this.testBoolMenu2, ...this.check },
    { text: 'bool disabled 1', value: this.testBoolMenu1, ...this.check, disabled: true },
    { text: 'mute', value: this.testBoolMenu2, ...this.sound, key: 'm' },
  ];
}
