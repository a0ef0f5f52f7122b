import { Component, computed, inject, input, viewChild } from '@angular/core';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { dataEventToSignal } from '../../shell/contract/signals';
import { sinkId, type VideoFilter } from '../contract/media';
import { MediaDeviceTestComponent } from './media-device-test.component';

/** Tests what the user has chosen for calls. */
@Component({
  selector: 'media-device-test-popup',
  imports: [MediaDeviceTestComponent],
  template: `
    @if (showLabels() && label(); as label) { <h3 class="title cut">{{ label }}</h3> }
    <media-device-test
      [innerApp]="true"
      [videoDeviceId]="testsCamera() ? sinkId(settings()?.videoInputDevice) || 'default' : undefined"
      [audioDeviceIds]="audio()"
      [videoFilter]="videoFilter()"
      [allowToggleStart]="allowToggleStart()"
      [autoStart]="autoStart()"
      [showRecordAudioControls]="recordAudio()" />
  `,
})
export class MediaDeviceTestPopupComponent {
  readonly mode = input<'camera' | 'audio'>('audio');
  readonly showLabels = input(true);
  readonly allowToggleStart = input(true);
  readonly autoStart = input(false);
  readonly recordAudio = input(false);
  readonly videoFilter = input<VideoFilter>();

  protected readonly sinkId = sinkId;
  protected readonly settings = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  protected readonly testsCamera = computed(() => this.mode() === 'camera');
  protected readonly audio = computed(() => {
    const { audioInputDevice, audioOutputDevice } = this.settings() ?? {};
    return this.testsCamera() ? undefined : { in: sinkId(audioInputDevice), out: sinkId(audioOutputDevice) };
  });
  protected readonly label = computed(() => {
    const { videoInputDevice, audioInputDevice } = this.settings() ?? {};
    return (this.testsCamera() ? videoInputDevice : audioInputDevice)?.label;
  });
  private readonly test = viewChild.required(MediaDeviceTestComponent);

  start(): void {
    this.test().setDeviceTest(true);
  }

  stop(): void {
    this.test().setDeviceTest(false);
  }
}
