import { Component, computed, effect, inject, signal } from '@angular/core';
import type { UpdateReworkingType } from '#api/messages/telephony-settings-updates';
import { systemClock } from '#foundation/clock';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';

/** The time after a call in which nobody else gets through. */
@Component({
  selector: 'busy-reworking',
  imports: [SettingComponent, TranslatePipe],
  template: `
    <ui-setting label="settings.reworking" hint="settings.reworking.hint" [problem]="change.problem?.()">
      <div class="line" [attr.aria-busy]="change.processing()">
        @if (left(); as left) { <span class="num" role="timer">{{ left }}</span> }
        @if (state()?.canStartBusyReworking) {
          <button class="btn" type="button" [disabled]="change.processing()" (click)="change.set('Extend')">
            {{ 'settings.reworking.start' | translate }}
          </button>
        }
        @if (state()?.canExtendBusyReworking) {
          <button class="btn" type="button" [disabled]="change.processing()" (click)="change.set('Extend')">
            {{ 'settings.reworking.extend' | translate }}
          </button>
        }
        @if (state()?.canStopBusyReworking) {
          <button class="btn" type="button" [disabled]="change.processing()" (click)="change.set('Stop')">
            {{ 'settings.reworking.stop' | translate }}
          </button>
        }
        @if (!isPossible()) { <span class="muted">{{ 'settings.reworking.none' | translate }}</span> }
      </div>
    </ui-setting>
  `,
})
export class BusyReworkingComponent {
  private readonly info = inject(VoipSettingsInfoService);
  private readonly updates = inject(VoipSettingsUpdateService);
  protected readonly state = dataEventToSignal(this.info.busyReworking);
  private readonly clockDelta = dataEventToSignal(this.info.serverClockDelta);
  private readonly now = signal(systemClock.now());

  protected readonly isPossible = computed(() => {
    const state = this.state();
    return !!(state?.canStartBusyReworking || state?.canExtendBusyReworking || state?.canStopBusyReworking);
  });
  private readonly seconds = computed(() => {
    const { busyReworking, busyUntil = 0 } = this.state() ?? {};
    const serverNow = this.now() - (this.clockDelta() ?? 0);
    return busyReworking ? Math.max(0, Math.ceil((busyUntil - serverNow) / 1000)) : 0;
  });
  protected readonly left = computed(() => {
    const seconds = this.seconds();
    return seconds && `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  });
  protected readonly change = bindRequest<UpdateReworkingType>(
    computed(() => undefined),
    (type) => this.updates.updateReworking(0, type),
  );

  constructor() {
    effect((onCleanup) => {
      this.state();
      this.now();
      if (this.state()?.busyReworking)
        onCleanup(systemClock.after(1000, () => this.now.set(systemClock.now())));
    });
  }
}
