import { Component, computed, DestroyRef, effect, inject, input, untracked } from '@angular/core';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import type { Call } from '#features/calls/contract/call-model';
import { getLogger } from '#foundation/contract/logging';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { DelayedCommitValue } from './delayed-commit-value';

const log = getLogger('CallSound');
/** For somebody who wants to hear again, but had turned the volume down to nothing. */
const audiblePercent = 70;

/** How loud the others are, and from which device they come. */
@Component({
  selector: 'call-sound',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    <div class="line">
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [attr.aria-label]="'callCard.tool.muteRemote' | translate"
        [attr.aria-pressed]="isMuted()"
        (click)="toggle()"
      >
        <i [class]="'icon icon-speaker' + (isMuted() ? '-off' : '')" aria-hidden="true"></i>
      </button>
      <input
        class="grow"
        type="range"
        min="0"
        max="100"
        #slider
        [attr.aria-label]="'callCard.volume' | translate"
        [value]="volume.displayValue()"
        (input)="setVolume(slider.valueAsNumber)"
      />
      <span class="num caption">{{ percentText(volume.displayValue()) }}</span>
    </div>
    @if (profiles().length > 1) {
      <div class="menu" role="group" [attr.aria-label]="'app.dial-card.dial.switch-audio-profile' | translate">
        @for (profile of profiles(); track profile.configId) {
          <button
            class="menu-item"
            type="button"
            [attr.aria-current]="profile.configId === chosen()?.configId || null"
            (click)="choose(profile.configId)"
          >
            <i class="icon icon-headset" aria-hidden="true"></i><span class="cut">{{ profile.label | translate }}</span>
          </button>
        }
      </div>
    }
  `,
})
export class CallSoundComponent {
  readonly call = input.required<Call>();
  protected readonly percentText = NumberFormatHelper.formatPercent;

  private readonly actions = inject(CallControlMenu);
  protected readonly isMuted = computed(() => this.call().callActionInfo.muteRemote);
  private readonly settings = inject(CallControlSettingsService);
  private readonly stored = dataEventToSignal(this.settings.callDeviceSettings);
  protected readonly volume = new DelayedCommitValue(() => this.stored()?.audioOutputVolumePercent ?? 100);

  /** Since the slider has moved and the call has not changed yet: whether the others are to be heard. */
  private wanted?: boolean;

  private readonly configs = inject(AudioDeviceConfigService);
  private readonly all = dataEventToSignal(this.configs.configs);
  protected readonly profiles = computed(() => this.all() ?? []);
  protected readonly chosen = dataEventToSignal(this.configs.selectedConfig);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.volume.destroy());
    effect(() => {
      this.isMuted();
      untracked(() => this.follow());
      this.wanted = undefined;
    });
  }

  protected async toggle(): Promise<void> {
    const wasMuted = this.isMuted();
    const changed = await this.mute(!wasMuted);
    if (changed && wasMuted && !this.volume.displayValue()) this.setVolume(audiblePercent);
  }

  /** Nothing is as quiet as muted, and whoever turns it up wants to hear. */
  protected setVolume(percent: number): void {
    this.volume.onInput(percent, (audioOutputVolumePercent) =>
      log.reason('Setting the volume', this.settings.updateSettings({ audioOutputVolumePercent }))(),
    );
    this.wanted = percent > 0;
    this.follow();
  }

  /** The call may tell of an earlier step of the slider only now. */
  private follow(): void {
    if (this.isMuted() === this.wanted) void this.mute(!this.wanted);
  }

  protected choose(configId: string): void {
    void this.actions.run(() => this.configs.selectAudioConfig(configId));
  }

  private mute(on: boolean): Promise<boolean> {
    const { control } = this.actions;
    return on
      ? this.actions.run(() => control.muteRemote(this.call()), 'call.muteRemote.failed')
      : this.actions.run(() => control.unmuteRemote(this.call()), 'call.unmuteRemote.failed');
  }
}
