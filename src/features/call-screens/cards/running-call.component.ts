import { Component, computed, DestroyRef, effect, inject } from '@angular/core';
import { WindowManagementService } from '#host/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { CallControlMenu } from '../shared/call-control-menu';
import { isRunning, ownCalls } from '../shared/own-calls';
import { CallPillComponent } from './call-pill.component';

/** The place of the running call in the top bar, while its card is away; otherwise it takes no room. */
@Component({
  selector: 'running-call',
  imports: [CallPillComponent],
  host: { class: 'ink line' },
  template: `@if (call(); as call) { <call-pill class="grow" [call]="call" /> }`,
  styles: ':host { padding-inline: var(--space-2); }',
})
export class RunningCallComponent {
  private readonly calls = ownCalls();
  private readonly actions = inject(CallControlMenu);
  protected readonly call = computed(() =>
    this.actions.minimized()
      ? this.calls().find((call) => isRunning(call) && !this.actions.onScreen().includes(call.callId))
      : undefined,
  );

  constructor() {
    const app = inject(AppRef);
    const screen = inject(WindowManagementService, { optional: true })?.callWindowVisibilityChanged;
    const remove = screen?.on((visible) => visible && this.actions.minimized.set(true));
    inject(DestroyRef).onDestroy(() => remove?.());
    const shown = computed(() => !!this.call());
    effect(() => {
      app.setLayoutingPreferences({ sizes: [{ width: 260 }], layoutOn: shown() ? ['Large', 'Medium'] : [] });
    });
  }
}
