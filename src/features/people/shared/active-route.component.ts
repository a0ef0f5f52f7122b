import { Component, computed, inject, input } from '@angular/core';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { bindRequest } from '#features/settings/shared/binding';
import { SettingChoiceComponent } from '#features/settings/shared/setting-controls.component';
import { PromiseHelper } from '#foundation/contract/promises';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { toActiveRouteOptions } from './active-route-options';

/** With which of their lines people call, and so which number others see. */
@Component({
  selector: 'active-route',
  imports: [SettingChoiceComponent],
  template: `
    @if (options().length > 1) {
      <setting-choice
        [label]="label()"
        [hint]="hint()"
        [options]="options()"
        [binding]="activeRoute"
        [disabled]="!mayChange"
      />
    }
  `,
})
export class ActiveRouteComponent {
  readonly label = input.required<string>();
  readonly hint = input<string>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly displays = inject(EntityDisplayService);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly mayChange = inject(RightsService).hasRight('EditOwnVoipProfiles');
  protected readonly options = computed(() =>
    toActiveRouteOptions(this.telephony()?.routeSettings, this.displays),
  );
  protected readonly activeRoute = bindRequest<number>(
    computed(() => this.telephony()?.activeRouteId),
    // What went wrong is told by the service.
    PromiseHelper.serializedSetter((id) => this.updates.updateActiveRoute(id).catch(() => {})),
  );
}
