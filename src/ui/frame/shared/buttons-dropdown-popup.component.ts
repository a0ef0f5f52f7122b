import { Component, ElementRef, inject, signal } from '@angular/core';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { type AppHooks, AppRef } from '../contract/layout';
import type { Dropdown } from './dropdown';
import { PopupAnchorDirective } from './popup-anchor';

/** The options of a choice, as a list or as a grid of icons. */
@Component({
  selector: 'buttons-dropdown',
  imports: [KeyListDirective, KeyListItemDirective, PopupAnchorDirective, TranslatePipe],
  template: `
    @if (dropdown(); as dropdown) {
      @let grid = dropdown.form === 'grid';
      <div
        role="listbox"
        [class]="grid ? 'grid' : 'menu'"
        [attr.aria-label]="dropdown.name"
        [ui-key-list]="grid ? columns : 1"
      >
        @if (dropdown.noSelectionText; as text) {
          <button class="menu-item" type="button" role="option" ui-key-item (click)="choose(undefined)">{{ text }}</button>
        }
        @for (option of dropdown.options; track option.value) {
          @let label = option.labelKey ? (option.labelKey | translate) : (option.label ?? '');
          <button
            type="button"
            role="option"
            ui-key-item
            [class]="grid ? 'btn btn-icon btn-quiet' : 'menu-item'"
            [attr.aria-selected]="option.value === dropdown.selectedOption"
            [attr.aria-label]="grid ? label : null"
            [title]="grid ? label : option.hintKey ? (option.hintKey | translate) : ''"
            [disabled]="option.disabled"
            [hoverPopup]="option.hoverPopup"
            (click)="choose(option.value)"
          >
            @if (option.iconCssClass; as icon) {
              <i [class]="'icon ' + icon" aria-hidden="true"></i>
            }
            @if (!grid) {
              <span class="cut">{{ label }}</span>
              @if (option.subLabel; as detail) {
                <span class="end muted caption line">
                  @if (option.subIconCssClass; as icon) {
                    <i [class]="'icon icon-s ' + icon" aria-hidden="true"></i>
                  }
                  {{ detail }}
                </span>
              }
            }
          </button>
        }
      </div>
    }
  `,
  styles: `
    .grid { display: grid; grid-template-columns: repeat(6, auto); padding: var(--space-2); }
    [aria-selected='true'] { color: var(--accent); font-weight: var(--weight-strong); }
  `,
})
export class ButtonsDropdownPopupComponent implements AppHooks {
  protected readonly columns = 6;
  protected readonly dropdown = signal<Dropdown<unknown> | undefined>(undefined);
  private chosen: (value: unknown) => void = () => {};
  private readonly app = inject(AppRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** After a restart, nobody waits for the answer any more. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }

  show(dropdown: Dropdown<unknown>, chosen: (value: unknown) => void): void {
    this.dropdown.set(dropdown);
    this.chosen = chosen;
  }

  focus(): void {
    const selected = this.element.querySelector<HTMLElement>('[aria-selected=true]');
    (selected ?? this.element.querySelector('button'))?.focus();
  }

  protected choose(value: unknown): void {
    this.chosen(value);
  }
}
