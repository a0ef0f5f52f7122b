import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, input, linkedSignal, output, signal } from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { EntryOption } from './entry-action-overlay';

/** A small button beside an entry, with all that can be done with it. */
@Component({
  selector: 'entry-menu',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  template: `
    <button
      type="button"
      class="btn btn-icon btn-quiet btn-s"
      [text-tooltip]="'timeline.controls.more' | translate"
      [cdkMenuTriggerFor]="menu"
      (cdkMenuOpened)="open.set(true); isOpen.emit(true)"
      (cdkMenuClosed)="open.set(false); isOpen.emit(false)"
    >
      <i class="icon icon-more" aria-hidden="true"></i>
    </button>
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        @for (option of shown(); track option.value) {
          @if (option.apart) { <div class="menu-sep"></div> }
          <button
            type="button"
            class="menu-item"
            [class.tone-danger]="option.danger"
            cdkMenuItem
            [cdkMenuItemDisabled]="!isOffered(option)"
            (cdkMenuItemTriggered)="chosen.emit(option.value)"
          >
            <i class="icon {{ option.iconCssClass }}" aria-hidden="true"></i>{{ option.labelKey! | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
})
export class EntryMenuComponent<Action> {
  readonly options = input.required<readonly EntryOption<Action>[]>();
  readonly chosen = output<Action>();
  readonly isOpen = output<boolean>();

  protected readonly open = signal(false);
  /** Nothing moves in an open menu when a colleague has done one of these things meanwhile. */
  protected readonly shown = linkedSignal<
    { readonly options: readonly EntryOption<Action>[]; readonly open: boolean },
    readonly EntryOption<Action>[]
  >({
    source: () => ({ options: this.options(), open: this.open() }),
    computation: ({ options, open }, last) => (open && last?.source.open ? last.value : options),
  });

  protected isOffered({ value }: EntryOption<Action>): boolean {
    return this.options().some((option) => option.value === value);
  }
}
