import { Component, computed, effect, input, output, signal } from '@angular/core';
import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { PhonePictureDirective } from '#features/phone-shell/shared/phone-picture.directive';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { TranslatePipe } from '#ui/widgets/translate';
import type { MediaTrackInfo, VideoFilter } from '../contract/media';
import { platformDevices } from '../media/media-devices';
import { textKeyOf } from '../media/media-errors';
import { LevelMeterComponent } from './level-meter.component';
import { RecordingComponent } from './recording.component';
import { type AudioDeviceIds, type RunningTest, startAudioTest, startCameraTest } from './running-tests';

interface Failure {
  readonly textKey: string;
  /** Its name, where the browser tells it. */
  readonly device?: string;
}

const log = getLogger('MediaDeviceTest');

/** Lets people try their microphone and speaker, or their camera. */
@Component({
  selector: 'media-device-test',
  imports: [LevelMeterComponent, PhonePictureDirective, RecordingComponent, TranslatePipe],
  templateUrl: './media-device-test.component.html',
  styleUrl: './media-device-test.component.css',
  host: { '[class.card]': '!innerApp()' },
})
export class MediaDeviceTestComponent {
  readonly videoDeviceId = input<string>();
  readonly videoFilter = input<VideoFilter>();
  readonly audioDeviceIds = input<AudioDeviceIds>();
  /** Inside another app, which brings the frame. */
  readonly innerApp = input(false);
  readonly autoStart = input(false);
  readonly allowToggleStart = input(true);
  readonly showRecordAudioControls = input(false);
  readonly startTestButtonLabelKey = input<string>();
  readonly endTestButtonLabelKey = input<string>();
  /** False when the camera could not be opened. */
  readonly onVideoTestLoaded = output<boolean>();

  readonly testActive = signal(false);
  protected readonly test = signal<RunningTest | undefined>(undefined);
  protected readonly inPhone = streamsOfPhone;
  protected readonly picture = computed((): MediaTrackInfo | undefined => {
    const track = this.test()?.stream.getVideoTracks()[0];
    return (
      track && {
        track,
        trackId: track.id,
        trackKind: 'video',
        kind: 'Video',
        local: true,
        direction: 'SendOnly',
      }
    );
  });
  protected readonly failure = signal<Failure | undefined>(undefined);

  private readonly devices = computed(
    () => ({ audio: this.audioDeviceIds(), video: this.videoDeviceId(), filter: this.videoFilter() }),
    { equal: EqualityHelper.equals },
  );
  protected readonly testsCamera = computed(() => !this.devices().audio);
  protected readonly buttonLabelKey = computed(() =>
    this.testActive()
      ? (this.endTestButtonLabelKey() ?? 'deviceTest.stop')
      : (this.startTestButtonLabelKey() ?? (this.testsCamera() ? 'deviceTest.camera' : 'deviceTest.sound')),
  );

  constructor() {
    effect(() => {
      if (this.autoStart()) this.setDeviceTest(true);
    });
    // Another device is tried at once.
    effect((onEnd) => {
      const { audio, video, filter } = this.devices();
      if (this.testActive()) onEnd(audio ? this.testAudio(audio) : this.testCamera(video, filter));
    });
  }

  setDeviceTest(on: boolean): void {
    const { audio, video } = this.devices();
    if (on && !audio && !video) log.w('Please set microphone or video or both to be tested.')();
    else this.testActive.set(on);
  }

  /** Of a page that may capture nothing, wherever it is open. */
  protected readonly unsupported = 'error.media.notSupported';

  private testAudio(ids: AudioDeviceIds): () => void {
    return this.run(startAudioTest(ids), ids.in);
  }

  private testCamera(id: string | undefined, filter: VideoFilter | undefined): () => void {
    return this.run(startCameraTest(id, filter), id, (loaded) => this.onVideoTestLoaded.emit(loaded));
  }

  /** Gives what ends the test, also while the user is still being asked for the device. */
  private run(starting: Promise<RunningTest>, deviceId?: string, onStarted?: (success: boolean) => void) {
    let ended = false;
    const follow = async () => {
      try {
        const test = await starting;
        if (ended) return test.stop();
        this.test.set(test);
        onStarted?.(true);
      } catch (error) {
        const device = await labelOf(deviceId);
        if (ended) return;
        this.failure.set({ textKey: textKeyOf(error), device });
        onStarted?.(false);
      }
    };
    void follow();
    return () => {
      ended = true;
      this.test()?.stop();
      this.test.set(undefined);
      this.failure.set(undefined);
    };
  }
}

async function labelOf(deviceId: string | undefined): Promise<string | undefined> {
  const devices = await platformDevices()?.enumerateDevices();
  return devices?.find((device) => device.deviceId === deviceId)?.label;
}
