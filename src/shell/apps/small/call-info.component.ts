import { Component, computed, inject } from '@angular/core';
import { CallControlsComponent } from '#features/call-screens/buttons/call-controls.component';
import { CallControlService } from '#features/calls/contract/calls';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';

export interface CallInfoSettings {
  readonly callId: string;
}

/** Who calls, and what can be done with that call. */
@Component({
  selector: 'call-info',
  imports: [CallControlsComponent],
  host: { class: 'ink stack' },
  template: `
    @if (call(); as call) {
      @let caller = call.caller;
      <strong class="cut">{{ caller?.displayName }}</strong>
      <span class="line muted num">
        <i class="icon icon-s icon-phone" aria-hidden="true"></i>
        {{ caller?.internalNumber || caller?.externalNumber }}
      </span>
      <call-controls [call]="call" />
    }
  `,
  styles: ':host { padding: var(--space-3) var(--space-4); }',
})
export class CallInfoComponent {
  private readonly app: AppRef<CallInfoSettings> = inject(AppRef);
  private readonly calls = inject(CallControlService);
  private readonly list = dataEventToSignal(this.calls.anyCalls);
  protected readonly call = computed(() =>
    this.list()?.calls.find(({ callId }) => callId === this.app.appSettings().callId),
  );

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 350 }] });
  }
}
