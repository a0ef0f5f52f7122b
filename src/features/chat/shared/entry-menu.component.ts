import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, input, output } from '@angular/core';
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
      (cdkMenuOpened)="isOpen.emit(true)"
      (cdkMenuClosed)="isOpen.emit(false)"
    >
      <i class="icon icon-more" aria-hidden="true"></i>
    </button>
    <ng-template #menu>
      <div class="popup menu" cdkMenu>
        @for (option of options(); track option.value) {
          @if (option.apart) { <div class="menu-sep"></div> }
          <button
            type="button"
            class="menu-item"
            [class.tone-danger]="option.danger"
            cdkMenuItem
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
}
