import { Component, computed, inject } from '@angular/core';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { statusPopupCallCenterMode } from '../contract/status-popup';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { BusyReworkingComponent } from '../status/busy-reworking.component';
import { bindStored } from './binding';
import { mayRework } from './may-rework';
import { TeamBookingComponent } from './team-booking.component';

/** For people who take the calls of teams: the time after a call, and whose calls come. */
@Component({
  selector: 'work-status',
  imports: [BusyReworkingComponent, TeamBookingComponent, TranslatePipe],
  template: `
    @if (hasTeams()) {
      @if (mayRework) { <busy-reworking /> }
      @if (callCenter.value()) {
        <details>
          <summary>{{ 'status.team-booking' | translate }}</summary>
          <manage-team-booking />
        </details>
      }
    }
  `,
  styles: 'summary { cursor: pointer; padding-block: var(--space-2); }',
})
export class WorkStatusComponent {
  private readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly hasTeams = computed(() => !!this.info()?.teamInfos?.length);
  protected readonly callCenter = bindStored(statusPopupCallCenterMode);
  protected readonly mayRework = mayRework(inject(RightsService));
}
