/*
 * Lets the user pick an audio profile and test the devices before calling, but renders nothing
 * unless calls are made from here by WebRTC. The profiles and the selected one are followed from
 * the audio service, and a choice goes back to it, so nothing is stored in the component. The
 * parent switches the test through testing and reads canTest to learn whether one is possible.
 */
import { Component, computed, inject, input } from '@angular/core';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { isTalking } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { MediaDeviceTestPopupComponent } from '#features/webrtc/shared/device-test';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** With which microphone and speaker the user is about to call, for calls from this computer. */
@Component({
  selector: 'dial-devices',
  imports: [MediaDeviceTestPopupComponent, TranslatePipe],
  template: `
    @if (fromHere()) {
      @if (configs().length > 1) {
        <select
          #choice
          class="input"
          [attr.aria-label]="'app.dial-card.dial.switch-audio-profile' | translate"
          (change)="choose(choice.value)"
        >
          @for (config of configs(); track config.configId) {
            <option [value]="config.configId" [selected]="config.configId === selected()?.configId">
              {{ config.label | translate }}
            </option>
          }
        </select>
      }
      @if (testing()) {
        @defer (on immediate) {
          <media-device-test-popup [autoStart]="true" [showLabels]="false" [allowToggleStart]="false" />
        }
      }
    }
  `,
  styles: ':host { display: block; padding: 0 var(--space-3); }',
})
export class DialDevicesComponent {
  /**
   * Has no effect on its own: the template also asks fromHere before it loads the test.
   */
  readonly testing = input(false);

  private readonly service = inject(AudioDeviceConfigService);
  private readonly notifications = inject(NotificationService);
  private readonly settings = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  private readonly all = dataEventToSignal(this.service.configs);
  private readonly calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);

  /**
   * False as well until the call settings have arrived.
   */
  protected readonly fromHere = computed(() => !streamsOfPhone && this.settings()?.type === 'WebRTC');
  /** Nobody wants to hear themselves in a call. */
  readonly canTest = computed(() => this.fromHere() && !this.calls()?.calls.some(isTalking));
  /**
   * An empty list until the service has delivered, so the template can ask for its length; the
   * choice appears only from two profiles on.
   */
  protected readonly configs = computed(() => this.all() ?? []);
  /**
   * Follows the service and not the select element, so it shows what has really been selected.
   */
  protected readonly selected = dataEventToSignal(this.service.selectedConfig);

  /**
   * Runs on a change event that nobody awaits, so a failure has to be caught here to reach the
   * user.
   */
  protected async choose(configId: string): Promise<void> {
    try {
      await this.service.selectAudioConfig(configId);
    } catch (error) {
      this.notifications.publishError(error, { key: 'settings.device.failed' });
    }
  }
}
