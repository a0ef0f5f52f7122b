import { Component, inject } from '@angular/core';
import { myCallsTimelineNewTopOldBottom } from '#features/timeline/contract/reading-direction';
import { TimelineService } from '#features/timeline/contract/timeline';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { bindSetting, bindStored } from '../shared/binding';
import { SettingSwitchComponent } from '../shared/setting-controls.component';

@Component({
  selector: 'timeline-settings',
  imports: [SettingSwitchComponent, TooltipDirective, TranslatePipe],
  template: `
    <setting-switch
      label="settings.timeline.newestCalls"
      hint="settings.timeline.newestCalls.hint"
      [binding]="newestCalls"
    />
    <details>
      <summary>{{ 'manage-application-timeline.intro' | translate }}</summary>
      <ol>
        <li [text-tooltip]="'manage-application-timeline.intro.1.tooltip' | translate">
          {{ 'manage-application-timeline.intro.1' | translate }}
        </li>
        <li [text-tooltip]="'manage-application-timeline.intro.2.tooltip' | translate">
          {{ 'manage-application-timeline.intro.2' | translate }}
        </li>
      </ol>
      <p>{{ 'manage-application-timeline.issue' | translate }}</p>
      <p>{{ 'manage-application-timeline.solution' | translate }}</p>
      <p>{{ 'manage-application-timeline.alternative' | translate }}</p>
    </details>
    <setting-switch label="settings.timeline.ownCalls" hint="settings.timeline.ownCalls.hint" [binding]="ownCalls" />
    <setting-switch
      label="settings.timeline.shortParticipants"
      hint="settings.timeline.shortParticipants.hint"
      [binding]="shortParticipants"
    />
    @if (rights()?.has('XmppSend')) { <setting-switch label="settings.timeline.joins" [binding]="joins" /> }
  `,
  styles: `
    details { padding-bottom: var(--space-3); color: var(--text-muted); }
    summary { cursor: pointer; color: var(--accent); }
    ol, p { margin: var(--space-2) 0 0; }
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
