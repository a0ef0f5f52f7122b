import { Component, computed, effect, inject } from '@angular/core';
import { AppRef } from '../../shell/contract/layout';
import { CallActions } from './call-actions';
import { CallPillComponent } from './call-pill.component';
import { ownCalls, secondsTick } from './own-calls';

/** The place of the running call in the top bar, while its card is away; otherwise it takes no room. */
@Component({
  selector: 'running-call',
  imports: [CallPillComponent],
  host: { class: 'ink line' },
  template: `@if (call(); as call) { <call-pill class="grow" [call]="call" [now]="now()" /> }`,
  styles: ':host { padding-inline: var(--space-2); }',
})
export class RunningCallComponent {
  private readonly calls = ownCalls();
  private readonly minimized = inject(CallActions).minimized;
  protected readonly call = computed(() =>
    this.minimized() ? this.calls().find(({ state }) => state === 'Open' || state === 'Hold') : undefined,
  );
  protected readonly now = secondsTick();

  constructor() {
    const app = inject(AppRef);
    const shown = computed(() => !!this.call());
    effect(() => {
      app.setLayoutingPreferences({ sizes: [{ width: 260 }], layoutOn: shown() ? ['Large', 'Medium'] : [] });
    });
  }
}
