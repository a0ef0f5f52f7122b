import { afterRenderEffect, Component, inject, linkedSignal } from '@angular/core';
import type { RouteSettings } from '#api/messages/routes';
import { DialTargetDisplayHelper } from '#features/calls/shared/dial-target';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { EventDispatcher } from '#foundation/contract/events';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';

/** The lines among which the user chooses the one for outgoing calls. */
@Component({
  selector: 'active-route-selection-popup',
  imports: [KeyListDirective, KeyListItemDirective],
  template: `
    <div class="menu" role="menu" ui-key-list>
      @for (line of lines(); track $index) {
        <button
          class="menu-item"
          type="button"
          role="menuitemradio"
          ui-key-item
          [attr.aria-checked]="line.routeId === info()?.activeRouteId"
          (click)="setRouteActive(line)"
        >
          <i [class]="'icon ' + iconOf(line)" aria-hidden="true"></i>
          <span class="cut">{{ line.route?.name }}</span>
          <span class="end caption muted num">{{ line.route?.internalNumber }}</span>
        </button>
      }
    </div>
  `,
  styles: `[aria-checked='true'] { color: var(--accent); font-weight: var(--weight-strong); }`,
})
export class ActiveRouteSelectionPopupComponent {
  readonly onActiveRouteSelection = new EventDispatcher<RouteSettings>();

  private readonly app = inject(AppRef);
  private readonly displays = inject(EntityDisplayService);
  protected readonly iconOf = ({ routeId }: RouteSettings) =>
    DialTargetDisplayHelper.getRouteIconCss(this.displays, routeId);
  protected readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  /** An update without lines says nothing about them. */
  protected readonly lines = linkedSignal<readonly RouteSettings[] | undefined, readonly RouteSettings[]>({
    source: () => this.info()?.routeSettings,
    computation: (lines, before) => (lines?.length ? lines : (before?.value ?? [])),
  });

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 250 }] });
    afterRenderEffect(() => {
      this.lines();
      this.app.recalcPopupSize();
    });
  }

  protected setRouteActive(line: RouteSettings): void {
    this.onActiveRouteSelection.trigger(line);
    this.app.close();
  }
}
