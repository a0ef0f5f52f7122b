import { Component, inject } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';

/** From dialling to the calls there were, where a small window shows one thing at a time. */
@Component({
  selector: 'dial-tabs',
  imports: [TranslatePipe],
  host: { class: 'tabs', role: 'navigation', 'tour-step': 'DialAppTabs' },
  template: `
    <button class="tab" type="button" aria-current="page">{{ 'dial.title' | translate }}</button>
    <button class="tab" type="button" (click)="openCalls()">{{ 'timeline.own.calls' | translate }}</button>
    <button class="tab" type="button" (click)="openVoiceMessages()">{{ 'timeline.calls.voiceMessages' | translate }}</button>
  `,
})
export class DialTabsComponent {
  private readonly app = inject(AppRef);
  private readonly timelines = inject(TimelineOpenService);

  protected openCalls(): Promise<void> {
    return this.leadBack(this.timelines.openMyCallsTimeline());
  }

  protected openVoiceMessages(): Promise<void> {
    return this.leadBack(this.timelines.openCallsForDevice());
  }

  private async leadBack(opened: Promise<AppRef | undefined>): Promise<void> {
    (await opened)?.backToTarget.set(this.app);
  }
}
