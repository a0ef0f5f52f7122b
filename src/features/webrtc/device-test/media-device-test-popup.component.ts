import { Component, computed, effect, inject, input, untracked, viewChild } from '@angular/core';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { isTalking } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { getSinkId, type VideoFilter } from '../contract/media';
import { MediaDeviceTestComponent } from './media-device-test.component';

/** Tests what the user has chosen for calls. */
@Component({
  selector: 'media-device-test-popup',
  imports: [MediaDeviceTestComponent],
  template: `
    @if (showLabels() && label(); as label) { <h3 class="title cut">{{ label }}</h3> }
    @if (testsCamera() || !talks()) {
      <media-device-test
        [innerApp]="true"
        [videoDeviceId]="videoDeviceId()"
        [audioDeviceIds]="audioDeviceIds()"
        [videoFilter]="videoFilter() ?? chosenFilter()"
        [allowToggleStart]="allowToggleStart()"
        [autoStart]="autoStart()"
        [showRecordAudioControls]="recordAudio" />
    }
  `,
})
export class MediaDeviceTestPopupComponent {
  readonly mode = input<'camera' | 'audio'>('audio');
  readonly showLabels = input(true);
  readonly allowToggleStart = input(true);
  readonly autoStart = input(false);
  readonly videoFilter = input<VideoFilter>();

  private readonly settings = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  private readonly config = dataEventToSignal(inject(AudioDeviceConfigService).selectedConfig);
  private readonly camera = computed(() => this.settings()?.videoInputDevice);
  protected readonly testsCamera = computed(() => this.mode() === 'camera');

  protected readonly chosenFilter = computed(() => this.settings()?.videoFilter);
  protected readonly label = computed(() => (this.testsCamera() ? this.camera() : this.config())?.label);
  protected readonly videoDeviceId = computed(() =>
    this.testsCamera() ? getSinkId(this.camera()) || 'default' : undefined,
  );
  protected readonly audioDeviceIds = computed(() => {
    const { inputDeviceId, outputDeviceId } = this.config() ?? {};
    return this.testsCamera() ? undefined : { in: inputDeviceId, out: outputDeviceId };
  });
  /** For developers, who also get one of each call. */
  protected readonly recordAudio = globalConfigurationFlag('recordAndDownloadTestFile', false);
  private readonly test = viewChild(MediaDeviceTestComponent);
  private readonly calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  /** Nobody wants to hear themselves in a call. */
  protected readonly talks = computed(() => !!this.calls()?.calls.some(isTalking));
  private readonly app = inject(AppRef, { optional: true });

  constructor() {
    // Nor to be filmed by what is out of sight.
    const isOver = computed(() => this.talks() || !(this.app?.layoutInfo().visible ?? true));
    effect(() => {
      if (isOver()) untracked(() => this.stop());
    });
  }

  start(): void {
    this.test()?.setDeviceTest(true);
  }

  stop(): void {
    this.test()?.setDeviceTest(false);
  }
}
