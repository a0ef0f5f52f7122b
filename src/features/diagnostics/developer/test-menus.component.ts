import { CdkMenu, CdkMenuItem, CdkMenuItemCheckbox, CdkMenuTrigger } from '@angular/cdk/menu';
import { NgTemplateOutlet } from '@angular/common';
import { Component, linkedSignal, signal, type WritableSignal } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

interface TestItem {
  readonly text: string;
  /** Of a text. */
  readonly textKey?: string | (() => string);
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
  readonly emoji?: string;
  /** With more room around it. */
  readonly extended?: boolean;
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
  { text: 'Key', textKey: 'generic.tryAgain' },
  { text: 'Function', textKey: () => 'generic.tryAgain' },
];

const extended = 'Extended spacing range';

/** Every kind of item that a menu can have, in each of its states. */
@Component({
  selector: 'test-menus',
  host: { class: 'line' },
  imports: [CdkMenu, CdkMenuItem, CdkMenuItemCheckbox, CdkMenuTrigger, NgTemplateOutlet, TranslatePipe],
  template: `
    <button class="btn" type="button" [cdkMenuTriggerFor]="root">Context menu test</button>
    <label class="choice">
      <input #size type="checkbox" class="check" (change)="large.set(size.checked)" /> Large menus
    </label>
    <ng-template #head let-name>
      <strong class="menu-item">{{ name }}</strong>
      <input
        #term
        class="input"
        type="search"
        [placeholder]="'generic.search' | translate"
        [attr.aria-label]="'generic.search' | translate"
        (input)="search.set(term.value)"
        (keydown)="$event.stopPropagation()"
      />
    </ng-template>
    <ng-template #root>
      <div class="popup menu" [class.density-touch]="large()" cdkMenu>
        @for (
          menu of [
            { name: 'test text', content: textMenu },
            { name: 'test actions', content: actionMenu },
            { name: 'test ranges', content: rangeMenu },
            { name: 'test bool', content: boolMenu },
          ];
          track menu.name
        ) {
          <button class="menu-item" type="button" cdkMenuItem [cdkMenuTriggerFor]="menu.content" (cdkMenuOpened)="search.set('')">
            {{ menu.name }} <i class="icon icon-s icon-chevron-right end"></i>
          </button>
        }
      </div>
    </ng-template>
    <ng-template #textMenu>
      <div class="popup menu" [class.density-touch]="large()" cdkMenu>
        <ng-container [ngTemplateOutlet]="head" [ngTemplateOutletContext]="{ $implicit: 'Test text context menu' }" />
        @for (item of found(texts); track $index) {
          <div [class]="'menu-item ' + (item.tone ?? '')" [title]="item.text">
            @if (item.icon; as icon) { <i [class]="'icon ' + icon"></i> }
            {{ item.emoji }} <span class="cut">{{ item.textKey ? (keyOf(item.textKey) | translate) : item.text }}</span>
          </div>
        }
      </div>
    </ng-template>
    <ng-template #actionMenu>
      <div class="popup menu" [class.density-touch]="large()" cdkMenu>
        <ng-container [ngTemplateOutlet]="head" [ngTemplateOutletContext]="{ $implicit: 'Test actions context menu' }" />
        @for (item of found(actions); track $index) {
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
      <div class="popup menu" [class.density-touch]="large()" cdkMenu>
        <ng-container [ngTemplateOutlet]="head" [ngTemplateOutletContext]="{ $implicit: 'Test range context menu' }" />
        @for (range of found(ranges); track $index) {
          <label class="menu-item" [class.extended]="range.extended">
            @if (range.icon; as icon) { <i [class]="'icon ' + icon"></i> }
            {{ range.emoji }} {{ range.text }}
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
      <div class="popup menu" [class.density-touch]="large()" cdkMenu>
        <ng-container [ngTemplateOutlet]="head" [ngTemplateOutletContext]="{ $implicit: 'Test bool context menu' }" />
        @for (item of found(bools); track $index) {
          @if (item) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItemCheckbox
              [cdkMenuItemChecked]="item.value()"
              [cdkMenuItemDisabled]="!!item.disabled"
              (cdkMenuItemTriggered)="item.value.set(!item.value())"
            >
              @if (item.value() ? item.on : item.off; as sign) {
                @if (sign.startsWith('icon-')) { <i [class]="'icon ' + sign"></i> } @else { {{ sign }} }
              }
              {{ item.text }}
              @if (item.key; as key) { <kbd>{{ key }}</kbd> }
            </button>
          } @else {
            <div class="menu-sep"></div>
          }
        }
      </div>
    </ng-template>
  `,
  styles: '.menu { max-width: 24rem; } .extended { padding-block: var(--space-4); }',
})
export class TestMenusComponent {
  private readonly rangeValue1 = signal(50);
  private readonly rangeValue2 = signal(20);
  private readonly rangeLargeValue = signal(120);
  private readonly testBoolMenu1 = signal(false);
  private readonly testBoolMenu2 = signal(true);

  protected readonly texts = texts;
  protected readonly actions = actions;
  protected readonly large = signal(false);
  protected readonly search = signal('');
  /** One that is not complete yet leaves what the last one has found. */
  private readonly pattern = linkedSignal<string, RegExp>({
    source: this.search,
    computation: (term, previous) => {
      try {
        return new RegExp(term);
      } catch {
        return previous?.value ?? /./;
      }
    },
  });

  /** Lines between items are none. */
  protected found<T extends { readonly text: string } | undefined>(items: readonly T[]): readonly T[] {
    return this.search() ? items.filter((item) => item && this.pattern().test(item.text)) : items;
  }

  protected readonly keyOf = (key: string | (() => string)) => (typeof key === 'string' ? key : key());

  protected readonly ranges: readonly RangeItem[] = [
    { text: 'test range', value: this.rangeValue1 },
    { text: 'Large value range', value: this.rangeLargeValue, max: 200 },
    {
      text: 'Large value range Percent',
      value: this.rangeLargeValue,
      max: 200,
      percent: true,
      extended: true,
    },
    { text: '', value: this.rangeValue1, icon: 'icon-speaker' },
    { text: 'test range', value: this.rangeValue1, disabled: true },
    { text: '', value: this.rangeValue2, icon: 'icon-speaker', extended: true },
    { text: extended, value: this.rangeValue1, icon: 'icon-speaker', extended: true },
    { text: extended, value: this.rangeValue2, emoji: '🐥', extended: true },
    { text: extended, value: this.rangeLargeValue, max: 200, emoji: '😱', extended: true, disabled: true },
  ];
  private readonly check = { on: 'icon-check' };
  private readonly sound = { on: 'icon-speaker-off', off: 'icon-speaker' };
  protected readonly bools: readonly (BoolItem | undefined)[] = [
    { text: 'bool test 1', value: this.testBoolMenu1, ...this.check },
    { text: 'bool test 2', value: this.testBoolMenu2, ...this.check },
    { text: 'bool disabled 1', value: this.testBoolMenu1, ...this.check, disabled: true },
    { text: 'bool disabled 2', value: this.testBoolMenu1, ...this.check, disabled: true },
    undefined,
    { text: 'mute', value: this.testBoolMenu2, ...this.sound, key: 'm' },
    { text: 'mute', value: this.testBoolMenu2, on: '🔇', off: '🔊', key: 'shift + m' },
  ];
}
