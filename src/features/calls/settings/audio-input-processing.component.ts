import { Component, computed, inject } from '@angular/core';
import { bindPart, bindRequest } from '#features/settings/shared/binding';
import { SettingSwitchComponent } from '#features/settings/shared/setting-controls.component';
import type { AudioProcessing } from '#features/webrtc/contract/media';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlSettingsService } from '../contract/call-control-settings';

/** What the browser does to the voice before others hear it; only what it can. */
@Component({
  selector: 'audio-input-processing',
  imports: [SettingSwitchComponent, TranslatePipe],
  template: `
    @if (offered().length) {
      <details>
        <summary>{{ 'settings.microphone.processing' | translate }}</summary>
        @for (name of offered(); track name) {
          <setting-switch
            [label]="'settings.microphone.' + name"
            [hint]="'settings.microphone.' + name + '.hint'"
            [binding]="bindings[name]"
          />
        }
      </details>
    }
  `,
  styles: 'summary { cursor: pointer; color: var(--accent); padding-block: var(--space-2); }',
})
export class AudioInputProcessingComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly processing = bindRequest<AudioProcessing>(
    computed(() => this.inForce()?.audioProcessing),
    (audioProcessing) => this.settings.updateSettings({ audioProcessing }),
  );

  protected readonly bindings = {
    autoGainControl: bindPart(this.processing, 'autoGainControl'),
    echoCancellation: bindPart(this.processing, 'echoCancellation'),
    noiseSuppression: bindPart(this.processing, 'noiseSuppression'),
  };
  protected readonly offered = computed(() => {
    const media = this.available()?.userMediaDevices;
    const can = {
      autoGainControl: media?.audioInputAutoGainControl,
      echoCancellation: media?.audioInputEchoCancellation,
      noiseSuppression: media?.audioInputNoiseSuppression,
    };
    return (['autoGainControl', 'echoCancellation', 'noiseSuppression'] as const).filter((name) => can[name]);
  });
}
