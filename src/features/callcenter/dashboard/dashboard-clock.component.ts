import { Component, computed, inject } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import { TranslatePipe } from '#ui/widgets/translate';
import { ServerSeconds } from '../items/seconds';

/** On a wall, the dashboard is also a clock. */
@Component({
  selector: 'cc-clock',
  imports: [TranslatePipe],
  template: `{{ 'app.callcenter.today' | translate: time() }}`,
})
export class DashboardClockComponent {
  private readonly server = inject(ServerSeconds).follow();
  protected readonly time = computed(() => DateHelper.formatTime(this.server.now()));
}
