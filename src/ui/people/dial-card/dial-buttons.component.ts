import { Component, computed, inject, input, output } from '@angular/core';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import type { MediaStreamType } from '../../webrtc/contract/media';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';

/** Calls a number, with or without a picture. */
@Component({
  selector: 'dial-buttons',
  imports: [TooltipDirective, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    <button
      class="btn btn-solid"
      type="button"
      [disabled]="!canCall()"
      [attr.aria-busy]="!!waiting()"
      [title]="deviceOffline() ? ('app.dial-card.deviceOffline' | translate) : ''"
      (click)="call('Audio')"
    >
      <i class="icon icon-phone" aria-hidden="true"></i>{{ 'dial.call' | translate }}
    </button>
    @if (hasVideo()) {
      <button
        class="btn btn-icon"
        type="button"
        [disabled]="!canCall()"
        [text-tooltip]="'people.call.video' | translate"
        (click)="call('Video')"
      >
        <i class="icon icon-video" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class DialButtonsComponent {
  readonly phoneNumberToCall = input<string>();
  readonly disable = input(false);
  /** A call has been asked for. */
  readonly onInitiateCall = output();
  readonly onInitiateCallSuccess = output();

  private readonly calls = inject(CallInitiationHelper);
  private readonly rights = inject(RightsService);
  private readonly device = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  protected readonly waiting = dataEventToSignal(this.calls.waiting.onChange);
  protected readonly deviceOffline = computed(() => !!this.device() && !this.device()?.type);
  protected readonly canCall = computed(
    () => !this.disable() && !this.deviceOffline() && !!this.phoneNumberToCall()?.trim() && !this.waiting(),
  );
  protected readonly hasVideo = computed(
    () => this.device()?.type === 'WebRTC' && this.rights.hasRight('VideoCalls'),
  );

  call(type: MediaStreamType): void {
    this.calls.call(this.phoneNumberToCall(), {
      type,
      started: () => this.onInitiateCall.emit(),
      success: () => this.onInitiateCallSuccess.emit(),
    });
  }
}
