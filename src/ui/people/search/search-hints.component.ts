import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, signal } from '@angular/core';
import { OsIntegrationService } from '../../../host/contract/os-integration';
import { OwnCallbacks } from '../../call-screens/shared/own-callbacks';
import { OwnAutomaticCallbackRequestsComponent } from '../../call-screens/shared/own-callbacks.component';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';

/** What whoever wants to call should know first: callbacks that are still to come, and why nothing may be heard. */
@Component({
  selector: 'search-hints',
  imports: [
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    OwnAutomaticCallbackRequestsComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'line' },
  template: `
    @if (callbackCount(); as count) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        cdkOverlayOrigin
        #origin="cdkOverlayOrigin"
        [attr.aria-expanded]="open()"
        [text-tooltip]="'global-search.automaticCallbackRequest' | translate: count"
        (click)="open.set(!open())"
      >
        <i class="icon icon-clock" aria-hidden="true"></i>
      </button>
      <ng-template
        cdkConnectedOverlay
        [cdkConnectedOverlayOrigin]="origin"
        [cdkConnectedOverlayOpen]="open()"
        (overlayOutsideClick)="open.set(false)"
        (detach)="open.set(false)"
      >
        <div class="popup callbacks"><own-automatic-callback-requests /></div>
      </ng-template>
    }
    @if (osDnd()) {
      <i class="icon icon-bell-off" role="img" tabindex="0" [text-tooltip]="'global-search.os-DND' | translate"></i>
    }
    @if (noAudio()) {
      <i class="icon icon-mic-off" role="img" tabindex="0" [text-tooltip]="'global-search.noAudio' | translate"></i>
    }
  `,
  styles: '.callbacks { width: 22rem; padding: var(--space-2); }',
})
export class SearchHintsComponent {
  protected readonly open = signal(false);
  protected readonly callbackCount = inject(OwnCallbacks).count;

  private readonly system = inject(OsIntegrationService, { optional: true });
  protected readonly osDnd = this.system ? dataEventToSignal(this.system.osDoNotDisturbMode) : signal(false);

  private readonly calls = inject(CallControlSettingsService);
  private readonly device = dataEventToSignal(this.calls.callDeviceSettings);
  private readonly devices = dataEventToSignal(this.calls.availableAudioDevices);
  private readonly enumerated = dataEventToSignal(this.calls.webRtcInputDevicesEnumerated);
  /** Matters only to those who call with this computer. */
  protected readonly noAudio = computed(
    () => this.device()?.type === 'WebRTC' && !!this.enumerated() && !this.devices()?.audioInputs.length,
  );
}
