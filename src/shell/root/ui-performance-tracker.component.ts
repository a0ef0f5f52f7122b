import { Component, DestroyRef, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { AudioNotificationSettingsService } from '#features/calls/contract/sound-settings';
import { responsiveness } from '#features/diagnostics/log/responsiveness';
import { AppRef } from '#ui/frame/contract/layout';
import { summarizeAudio } from './audio-summary';

/** How this window and its connection to the server have fared, and with which devices the user hears and speaks. */
@Component({
  selector: 'ui-performance-tracker',
  template: '<pre>{{ text() }}</pre>',
  styles: 'pre { margin: 0; padding: var(--space-3); font-size: 11px; }',
})
export class UiPerformanceTrackerComponent {
  private readonly metrics = inject(ApiClientService).metrics;
  private readonly audio = {
    configs: inject(AudioDeviceConfigService),
    calls: inject(CallControlSettingsService),
    sounds: inject(AudioNotificationSettingsService),
  };
  protected readonly text = signal(this.read());

  constructor() {
    inject(AppRef).setTitle('app.statistics', undefined, 'icon-gauge');
    const timer = setInterval(() => this.text.set(this.read()), 1000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }

  private read(): string {
    return `${responsiveness}\n\n${this.metrics}\n\n${JSON.stringify(summarizeAudio(this.audio), undefined, 2)}`;
  }
}
