import { CdkMenu, CdkMenuItemCheckbox, CdkMenuItemRadio, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject, input } from '@angular/core';
import type { VideoLayoutMethod } from '../../calls/contract/tiles';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { ActiveCallControlsService, type FocusSelectionMode } from '../contract/active-call-controls';

const methods: readonly VideoLayoutMethod[] = [
  'Grid',
  'PreferColumns',
  'Focus',
  'FocusParticipantsBottom',
  'FocusParticipantsTop',
];

/** How the user wants to see the participants. */
@Component({
  selector: 'layout-menu',
  imports: [CdkMenu, CdkMenuItemCheckbox, CdkMenuItemRadio, CdkMenuTrigger, TooltipDirective, TranslatePipe],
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
        @if (isConference()) {
          @for (method of methods(); track method) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItemRadio
              [cdkMenuItemChecked]="method === chosen()"
              [attr.aria-current]="method === chosen() || null"
              (cdkMenuItemTriggered)="chosen.set(method)"
            >
              {{ 'activecall.layout.' + method | translate }}
            </button>
          }
          <div class="menu-sep"></div>
          <button
            class="menu-item"
            type="button"
            cdkMenuItemCheckbox
            [cdkMenuItemChecked]="!!onlyVideo()"
            [attr.aria-current]="onlyVideo() || null"
            (cdkMenuItemTriggered)="onlyVideo.set(!onlyVideo())"
          >
            {{ 'activecall.layout.onlyVideo' | translate }}
          </button>
          <div class="menu-sep"></div>
          @for (mode of focusModes; track mode) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItemRadio
              [cdkMenuItemChecked]="mode === focusMode()"
              [attr.aria-current]="mode === focusMode() || null"
              (cdkMenuItemTriggered)="focusMode.set(mode)"
            >
              {{ 'activecall.layout.focus.' + mode | translate }}
            </button>
          }
          <div class="menu-sep"></div>
        }
        <button
          class="menu-item"
          type="button"
          cdkMenuItemCheckbox
          [cdkMenuItemChecked]="!!ownInRow()"
          [attr.aria-current]="ownInRow() || null"
          (cdkMenuItemTriggered)="ownInRow.set(!ownInRow())"
        >
          {{ 'activecall.layout.ownInRow' | translate }}
        </button>
      </div>
    </ng-template>
  `,
})
export class LayoutMenuComponent {
  readonly isConference = input(false);

  protected readonly focusModes: readonly FocusSelectionMode[] = ['ScreenType', 'Audio', 'Mixed'];
  private readonly controls = inject(ActiveCallControlsService);
  private readonly experimental = dataEventToSignal(this.controls.experimentalFeatures);
  protected readonly methods = computed(() =>
    this.experimental() ? [...methods, 'FocusExperimental' as const] : methods,
  );
  protected readonly chosen = dataEventToSignal(this.controls.callLayoutCalculatorIdentifier);
  protected readonly focusMode = dataEventToSignal(this.controls.focusSelectionMode);
  protected readonly onlyVideo = dataEventToSignal(this.controls.hideUserWithoutVideo);
  protected readonly ownInRow = dataEventToSignal(this.controls.ownPictureInRow);
}
