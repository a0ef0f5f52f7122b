const mimeType = 'audio/ogg; codecs=opus';

/** From a quiet room to a loud voice: -50 dB and less is 0, -20 dB and more is 1. */
export function levelOf(bytes: Uint8Array): number {
  const squares = Array.from(bytes, (byte) => ((byte - 128) / 128) ** 2);
  const level = Math.sqrt(squares.reduce((sum, square) => sum + square, 0) / bytes.length);
  const decibels = 20 * Math.log10(level || 0.000_001);
  return Math.min(1, Math.max(0, (decibels + 50) / 30));
}

export function formatRecordedTime(msecs: number): string {
  const seconds = Math.floor(msecs / 1000);
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

/** One recording from the microphone, which is free again when it ends. */
export class VoiceRecording {
  static readonly sampleMsecs = 200;

  /** `onSample` gets the sound's form, every 200 ms that are recorded. */
  static async start(
    openMicrophone: () => Promise<MediaStream>,
    onSample: (bytes: Uint8Array) => void,
  ): Promise<VoiceRecording> {
    const stream = await openMicrophone();
    try {
      return new VoiceRecording(stream, onSample);
    } catch (error) {
      for (const track of stream.getTracks()) track.stop();
      throw error;
    }
  }

  private readonly recorder: MediaRecorder;
  private readonly context: AudioContext;
  private readonly timer: ReturnType<typeof setInterval>;
  private readonly chunks: Blob[] = [];

  private constructor(
    private readonly stream: MediaStream,
    onSample: (bytes: Uint8Array) => void,
  ) {
    this.recorder = new MediaRecorder(stream);
    this.context = new AudioContext();
    const analyser = this.context.createAnalyser();
    analyser.fftSize = 256;
    this.context.createMediaStreamSource(stream).connect(analyser);
    const bytes = new Uint8Array(analyser.frequencyBinCount);
    this.recorder.ondataavailable = ({ data }) => this.chunks.push(data);
    this.recorder.start();
    this.timer = setInterval(() => {
      if (this.recorder.state !== 'recording') return;
      analyser.getByteTimeDomainData(bytes);
      onSample(bytes);
    }, VoiceRecording.sampleMsecs);
  }

  pause(): void {
    if (this.recorder.state === 'recording') this.recorder.pause();
  }

  /** What has been recorded until now. */
  async soFar(): Promise<Blob> {
    // It ends by itself when the microphone is unplugged, and has left everything then.
    if (this.recorder.state !== 'inactive') {
      await new Promise((resolve) => {
        this.recorder.addEventListener('dataavailable', resolve, { once: true });
        this.recorder.requestData();
      });
    }
    return new Blob(this.chunks, { type: mimeType });
  }

  resume(): void {
    if (this.recorder.state === 'paused') this.recorder.resume();
  }

  async stop(): Promise<Blob> {
    clearInterval(this.timer);
    if (this.recorder.state !== 'inactive') {
      await new Promise((resolve) => {
        this.recorder.onstop = resolve;
        this.recorder.stop();
      });
    }
    for (const track of this.stream.getTracks()) track.stop();
    void this.context.close();
    return new Blob(this.chunks, { type: mimeType });
  }
}
