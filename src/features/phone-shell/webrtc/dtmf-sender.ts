/*
 * Hands key tones to the shell for one sender of a connection. The timing of the latest call is
 * kept in the fields, from which the message to the shell is built.
 */
import { webRtcBridge } from './native-object';
import type { NativePeerConnection } from './peer-connection';
import type { NativeRtpSender } from './rtp';

const usual = { duration: 100, gap: 70 };

/** Sends the tones of telephone keys, which the phone also lets its user hear. */
export class NativeDtmfSender extends EventTarget {
  duration = usual.duration;
  interToneGap = usual.gap;
  toneBuffer = '';

  constructor(
    private readonly connection: NativePeerConnection,
    private readonly sender: NativeRtpSender,
  ) {
    super();
    if (!connection || !sender) throw new Error('Invalid constructor');
  }

  get canInsertDTMF(): boolean {
    // Keys are heard without the microphone, too.
    return this.sender.track?.kind === 'audio';
  }

  async insertDTMF(tones: string, duration?: number, gap?: number): Promise<void> {
    // A closed connection or an empty text ends the call quietly, without an error and without
    // asking the shell.
    if (this.connection.closed || !tones) return;
    this.toneBuffer += tones;
    // Zero counts as not given here, as it does for the gap: it falls back to 100 and 70
    // milliseconds.
    this.duration = duration || usual.duration;
    this.interToneGap = gap || usual.gap;
    const keys = { tones, durationMsecs: this.duration, interToneGapMsecs: this.interToneGap };
    await this.connection.call((id) => webRtcBridge().dtmfSenderSend(id, this.sender.id, keys));
  }

  stop(): void {}
}
