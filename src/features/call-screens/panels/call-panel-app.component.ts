import { Component, computed, effect, inject, linkedSignal } from '@angular/core';
import { type Call, callHasCallId } from '#features/calls/contract/call-model';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { CallPanelSettings } from '../contract/apps';
import type { CallPanel } from '../shared/call-buttons';
import { CallControlMenu } from '../shared/call-control-menu';
import { callName } from '../shared/call-state';
import { ConferenceMembersComponent } from '../shared/conference-members.component';
import { elementSize } from '../view/element-size';
import { CallPanelComponent } from './call-panel.component';
import { outlivesCall } from './open-panel';

/** Of those that fill a small window, where nothing else would say what they are. */
const titles: Partial<Record<CallPanel, string>> = {
  Forward: 'callCard.tool.Forward',
  Devices: 'callCard.tool.Devices',
  Participants: 'activecall.participants',
};

/** A panel as a popup, for as long as its call is there. */
@Component({
  selector: 'call-panel-app',
  imports: [CallPanelComponent, ConferenceMembersComponent],
  host: { class: 'ink' },
  template: `
    @if (call(); as call) {
      @if (panel === 'Participants') {
        <conference-members [calls]="[call]" (invited)="app.close()" />
      } @else {
        <call-panel [call]="call" [panel]="panel" (done)="app.close()" />
      }
    }
  `,
  styles: ':host { display: block; padding: var(--space-3); color: var(--text); }',
})
export class CallPanelAppComponent {
  protected readonly app: AppRef<CallPanelSettings> = inject(AppRef);
  protected readonly panel = this.app.appSettings().panel;

  private readonly calls = dataEventToSignal(inject(CallControlMenu).control.ownGroupCalls);
  private readonly found = computed(() =>
    this.calls()?.calls.find((call) => callHasCallId(call, this.app.appSettings().callId)),
  );
  /** As it was last seen. */
  protected readonly call = linkedSignal<Call | undefined, Call | undefined>({
    source: this.found,
    computation: (call, last) => call ?? last?.value,
  });

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: 300 }],
      preferPopupPlacement: ['Top', 'TopRightAligned', 'TopLeftAligned'],
      forceDarkMode: true,
    });
    const title = titles[this.panel];
    if (title && this.app.viewPortInfo().small) this.app.setTitle(title);
    effect(() => {
      const call = this.call();
      // It can stay open beside other calls.
      if (call && this.panel === 'RttChat')
        this.app.setTitle('activecall.rtt.long', callName(call), 'icon-edit');
    });
    const size = elementSize();
    effect(() => {
      if (size().height) this.app.recalcPopupSize();
    });
    let inConference: boolean | undefined;
    effect(() => {
      const call = this.found();
      inConference ??= call && !!call.conferenceId;
      // Nobody hears the keys of a call that waits, and in a conference all do.
      const takesKeys = call?.state === 'Open' && !!call.conferenceId === inConference;
      const runs = !!call && (this.panel === 'Keypad' ? takesKeys : call.status !== 'Closed');
      if (this.calls() && !runs && !outlivesCall(this.panel)) this.app.close();
    });
  }
}
