import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { CallPlaces } from '../places/call-places';
import { shownTime } from '../shared/call-state';
import { secondsTick } from '../shared/seconds-tick';

/** How long people have been talking, or somebody waits for that; nothing of a call that was over at once. */
@Component({
  selector: 'call-timer',
  // Who hears the card hears of a new caller once, not every second.
  host: {
    '[attr.aria-hidden]': `call().state === 'Ringing' || null`,
    '[attr.role]': `time() && call().state !== 'Ringing' ? 'timer' : null`,
    '[hidden]': '!time()',
  },
  template: '{{ time() }}',
})
export class CallTimerComponent {
  readonly call = input.required<Call>();

  private readonly tick = secondsTick();
  private readonly places = inject(CallPlaces);
  /**
   * When the page began to count, on the clock by which the times of the calls are told. That of the device may be put
   * right meanwhile, and nobody has talked for an hour more.
   */
  private readonly countsSince = computed(() => {
    this.places.calls();
    return Date.now() - performance.now();
  });
  protected readonly time = computed(() => {
    this.tick();
    const now = this.countsSince() + performance.now();
    return shownTime({ ...this.call(), openClientTime: this.places.talksSince(this.call()) }, now);
  });
}
