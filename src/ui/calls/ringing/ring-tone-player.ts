import { getLogger } from '../../../foundation/contract/logging';
import { AudioNotificationService, type RingToneInfo } from '../contract/ring-tones';

const ringTone = 'assets/base/general/sound-files/klingelton.wav';
const volumeInCall = 0.2;

const log = getLogger('AudioNotification');

/** Plays one tone, whatever rings; quietly while the user talks. */
export class RingTonePlayer extends AudioNotificationService {
  private readonly element = new Audio();
  private webRtc = false;
  private phone = false;

  constructor() {
    super();
    this.element.loop = true;
  }

  playRingToneWebRtc(_calls: readonly RingToneInfo[]): void {
    this.webRtc = true;
    this.update();
  }

  stopRingToneWebRtc(): void {
    this.webRtc = false;
    this.update();
  }

  playRingTonePhone(_calls: readonly RingToneInfo[]): void {
    this.phone = true;
    this.update();
  }

  stopRingTonePhone(): void {
    this.phone = false;
    this.update();
  }

  setCallOpen(open: boolean): void {
    this.element.volume = open ? volumeInCall : 1;
  }

  destroy(): void {
    this.element.pause();
  }

  private update(): void {
    const { element, webRtc, phone } = this;
    if (webRtc || phone) {
      if (!element.paused) return;
      element.src = ringTone;
      // Browsers stay silent on a page that nobody has clicked in, and a stop can come before the start.
      element.play().catch((error) => log.d('The ring tone was not played', error)());
    } else element.pause();
  }
}
