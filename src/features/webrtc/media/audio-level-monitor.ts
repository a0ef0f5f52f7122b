import { getLogger } from '#foundation/contract/logging';
import { audioContext, wakeAudio } from './audio-context';
import { loudness } from './audio-level';

const log = getLogger('AudioLevelMonitor');
const fftSize = 2048;

/** Measures a stream for as long as it lives, and can play it to the user a moment later. */
export class AudioLevelMonitor {
  /** Written to the log with each change, so that a forgotten monitor is noticed. */
  static openAudioLevelCount = 0;

  private readonly endAudio = wakeAudio();
  private readonly source: MediaStreamAudioSourceNode;
  private readonly analyser: AnalyserNode;
  private readonly samples = new Uint8Array(fftSize);
  private readonly frequencies = new Uint8Array(fftSize);
  private delay?: { readonly node: DelayNode; readonly output: MediaStreamAudioDestinationNode };
  private previous = 0;
  private destroyed = false;

  constructor(stream: MediaStream) {
    const context = audioContext();
    this.source = context.createMediaStreamSource(stream);
    this.analyser = new AnalyserNode(context, { fftSize });
    this.source.connect(this.analyser);
    AudioLevelMonitor.openAudioLevelCount++;
    log.d('New audio level, now open:', AudioLevelMonitor.openAudioLevelCount)();
  }

  /** Follows the sound smoothly; what is hardly audible lies below 0. */
  getAudioLevel(): number {
    if (this.destroyed) return 0;
    this.analyser.getByteFrequencyData(this.frequencies);
    if (this.frequencies.every((value) => value === 0)) {
      this.previous = 0;
    } else {
      this.analyser.getByteTimeDomainData(this.samples);
      this.previous = 0.7 * this.previous + 0.3 * loudness(this.samples);
    }
    return this.previous;
  }

  /** The same sound one second later, for people who want to hear themselves. */
  getDelayedAudioSrc(): MediaStream {
    if (!this.delay) {
      const context = audioContext();
      const node = new DelayNode(context, { delayTime: 1, maxDelayTime: 1 });
      const output = context.createMediaStreamDestination();
      this.source.connect(node).connect(output);
      this.delay = { node, output };
    }
    return this.delay.output.stream;
  }

  destroy(): void {
    if (this.destroyed) return;
    this.destroyed = true;
    AudioLevelMonitor.openAudioLevelCount--;
    log.d('End of an audio level, still open:', AudioLevelMonitor.openAudioLevelCount)();
    for (const node of [this.source, this.analyser, this.delay?.node]) node?.disconnect();
    this.endAudio();
  }
}
