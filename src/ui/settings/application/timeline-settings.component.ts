import { Component, inject } from '@angular/core';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { myCallsTimelineNewTopOldBottom } from '../../timeline/contract/reading-direction';
import { TimelineService } from '../../timeline/contract/timeline';
import { bindSetting, bindStored } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

@Component({
  selector: 'timeline-settings',
  imports: [SettingSwitchComponent],
  template: `
    <setting-switch
      label="settings.timeline.newestCalls"
      hint="settings.timeline.newestCalls.hint"
      [binding]="newestCalls"
    />
    <setting-switch label="settings.timeline.ownCalls" hint="settings.timeline.ownCalls.hint" [binding]="ownCalls" />
    <setting-switch
      label="settings.timeline.shortParticipants"
      hint="settings.timeline.shortParticipants.hint"
      [binding]="shortParticipants"
    />
    @if (rights()?.has('XmppSend')) { <setting-switch label="settings.timeline.joins" [binding]="joins" /> }
  `,
})
export class TimelineSettingsComponent {
  private readonly timeline = inject(TimelineService);
  protected readonly rights = dataEventToSignal(inject(RightsService).onRights);
  protected readonly newestCalls = bindStored(myCallsTimelineNewTopOldBottom);
  protected readonly ownCalls = bindSetting(this.timeline.ownTimelineOwnCallsActive);
  protected readonly shortParticipants = bindSetting(this.timeline.shortCallParticipantsInTimeline);
  protected readonly joins = bindSetting(this.timeline.groupTimelineShowJoinLeaveMessagesActive);
}
