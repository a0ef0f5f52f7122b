import { Component, computed, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { shownTime } from './call-state';
import { secondsTick } from './own-calls';

/** How long people have been talking; nothing before that, and nothing of a call that was over at once. */
@Component({
  selector: 'call-timer',
  host: { '[attr.role]': `time() ? 'timer' : null` },
  template: '{{ time() }}',
})
export class CallTimerComponent {
  readonly call = input.required<Call>();

  private readonly now = secondsTick();
  protected readonly time = computed(() => shownTime(this.call(), this.now()));
}
