import { Component, computed, DestroyRef, Injectable, inject, input, signal } from '@angular/core';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { clockTime } from '#foundation/format/short-duration';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { WaitThresholds } from '../model/items';

const minuteMs = 60_000;

/** The server's time, second by second. One timer serves the window, and only while something shows it. */
@Injectable({ providedIn: 'root' })
export class ServerSeconds {
  private readonly local = signal(Date.now());
  private viewers = 0;
  private timer?: ReturnType<typeof setInterval>;

  follow(): { readonly now: () => number; readonly minuteEnd: () => number } {
    const telephony = inject(VoipSettingsInfoService, { optional: true });
    const ahead = telephony && dataEventToSignal(telephony.serverClockDelta);
    if (!this.viewers++) {
      this.local.set(Date.now());
      this.timer = setInterval(() => this.local.set(Date.now()), 1000);
    }
    inject(DestroyRef).onDestroy(() => {
      if (!--this.viewers) clearInterval(this.timer);
    });
    const now = () => this.local() - (ahead?.() ?? 0);
    // For whatever need not be drawn anew every second.
    return { now, minuteEnd: computed(() => Math.ceil(now() / minuteMs) * minuteMs) };
  }
}

/** Whether somebody waits for too long. */
function waitAlarm(msecs: number, thresholds: WaitThresholds | undefined): 'too-long' | 'long' | '' {
  const { waitTimeErrorThresholdMs: error = 0, waitTimeWarnThresholdMs: warning = 0 } = thresholds ?? {};
  if (error > 0 && msecs > error) return 'too-long';
  return warning > 0 && msecs > warning ? 'long' : '';
}

/** Counts up from a time of the server, or down to one. Nothing around it is drawn anew. */
@Component({
  selector: 'cc-time',
  host: { class: 'num', role: 'timer', '[class]': 'alarm()' },
  template: '{{ text() }}',
  styles: `
    :host(.long) { color: var(--warning); font-weight: var(--weight-strong); }
    :host(.too-long) { color: var(--danger); font-weight: var(--weight-strong); }
  `,
})
export class TimeComponent {
  readonly since = input<number>();
  readonly until = input<number>();
  readonly thresholds = input<WaitThresholds>();

  private readonly server = inject(ServerSeconds).follow();
  protected readonly text = computed(() => {
    const [since, until, now] = [this.since(), this.until(), this.server.now()];
    if (until) return clockTime(until - now);
    return since ? clockTime(now - since) : '–';
  });
  protected readonly alarm = computed(() => {
    const since = this.since();
    return since ? waitAlarm(this.server.now() - since, this.thresholds()) : '';
  });
}
