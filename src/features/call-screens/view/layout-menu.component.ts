import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, input, output } from '@angular/core';
import type { VideoLayoutMethod } from '#features/calls/contract/tiles';
import { environment } from '#foundation/contract/client';
import { dataEventToSignal, type SettableSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ActiveCallControlsService, type FocusSelectionMode } from '../contract/active-call-controls';

const methods: readonly VideoLayoutMethod[] = [
  'Grid',
  'PreferColumns',
  'Focus',
  'FocusParticipantsBottom',
  'FocusParticipantsTop',
];

const focusModes: readonly FocusSelectionMode[] = ['ScreenType', 'Audio', 'Mixed'];

interface Option {
  readonly label: string;
  readonly checked: boolean;
  readonly choose: () => void;
}

/** How the user wants to see the participants. */
@Component({
  selector: 'layout-menu',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TooltipDirective, TranslatePipe],
  template: `
    <button
      class="btn btn-icon btn-quiet"
      type="button"
      [text-tooltip]="'call.tooltip.layout.options' | translate"
      [cdkMenuTriggerFor]="menu"
    >
      <i class="icon icon-layout" aria-hidden="true"></i>
    </button>
    <ng-template #menu>
      <div class="popup menu ink" cdkMenu>
        @for (group of groups(); track $index) {
          @if ($index) { <div class="menu-sep"></div> }
          @for (option of group; track option.label) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItem
              [attr.role]="group.length > 1 ? 'menuitemradio' : 'menuitemcheckbox'"
              [attr.aria-checked]="option.checked"
              [attr.aria-current]="option.checked || null"
              (cdkMenuItemTriggered)="option.choose()"
            >
              {{ 'activecall.layout.' + option.label | translate }}
            </button>
          }
        }
      </div>
    </ng-template>
  `,
})
export class LayoutMenuComponent {
  readonly isConference = input(false);
  /** Also when it was chosen before. */
  readonly arranged = output();

  private readonly controls = inject(ActiveCallControlsService);
  private readonly experimental = dataEventToSignal(this.controls.experimentalFeatures);
  private readonly method = dataEventToSignal(this.controls.callLayoutCalculatorIdentifier);
  private readonly focusMode = dataEventToSignal(this.controls.focusSelectionMode);
  private readonly onlyVideo = dataEventToSignal(this.controls.hideUserWithoutVideo);
  private readonly splitsScreens = dataEventToSignal(this.controls.splitParticipantsScreenshares);
  private readonly ownInRow = dataEventToSignal(this.controls.showMyOwnUser);

  /** One of each group with several, and whatever else the user likes. */
  protected readonly groups = computed<readonly (readonly Option[])[]>(() => {
    const ownInRow = [toggle('ownInRow', this.ownInRow)];
    if (!this.isConference()) return [ownInRow];
    return [
      oneOf(this.method, this.experimental() ? [...methods, 'FocusExperimental'] : methods).map((option) => ({
        ...option,
        choose: () => {
          option.choose();
          this.arranged.emit();
        },
      })),
      [toggle('onlyVideo', this.onlyVideo)],
      ...(environment.production ? [] : [[toggle('splitScreens', this.splitsScreens)]]),
      oneOf(this.focusMode, focusModes, 'focus.'),
      ownInRow,
    ];
  });
}

const oneOf = <T extends string>(setting: SettableSignal<T | undefined>, values: readonly T[], prefix = '') =>
  values.map((value) => ({
    label: prefix + value,
    checked: value === setting(),
    choose: () => setting.set(value),
  }));

const toggle = (label: string, setting: SettableSignal<boolean | undefined>): Option => ({
  label,
  checked: !!setting(),
  choose: () => setting.set(!setting()),
});
