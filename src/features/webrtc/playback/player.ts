import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PlatformInfo } from '#foundation/device';
import type { CallPlayer, Output } from '../contract/call-player';
import { getSinkId, type MediaDevice } from '../contract/media';

const log = getLogger('CallMediaService');

/** Plays calls through an element of the page. */
export class Player implements CallPlayer {
  readonly announcing = new DataEventDispatcher(false);
  private readonly element = remoteAudioElement();
  private device?: MediaDevice;
  private refused?: string;

  constructor(private readonly onDeviceError: (label: string) => void) {
    this.element.addEventListener('ended', () => this.announcing.trigger(false));
  }

  setOutput(output: Output): void {
    // Phones decide themselves where sound goes, and how loud it is.
    if (PlatformInfo.isMobile()) return;
    const { volumePercent = 100, device } = output;
    this.device = device;
    this.element.volume = Math.max(0, Math.min(100, volumePercent)) / 100;
    void this.route();
  }

  playStream(stream: MediaStream | undefined, muted: boolean): void {
    const { element } = this;
    element.muted = muted;
    if (stream && element.srcObject === stream) return;
    this.stop();
    if (!stream) return;
    element.srcObject = stream;
    void this.start('the far end');
  }

  playSound(file: string, options: { readonly loop: boolean; readonly muted?: boolean }): void {
    const { element } = this;
    element.muted = options.muted ?? false;
    if (element.getAttribute('src') === file && !element.paused) return;
    this.clear();
    element.src = file;
    element.loop = options.loop;
    this.announcing.trigger(true);
    void this.start(file).then((playing) => {
      if (!playing && element.getAttribute('src') === file) this.announcing.trigger(false);
    });
  }

  stop(): void {
    this.clear();
    this.announcing.trigger(false);
  }

  private clear(): void {
    const { element } = this;
    element.pause();
    element.srcObject = null;
    element.removeAttribute('src');
    element.loop = false;
  }

  private async start(what: string): Promise<boolean> {
    const { element } = this;
    void this.route();
    try {
      await element.play().catch((error: unknown) => {
        // Something else is to be played meanwhile.
        if (error instanceof DOMException && error.name === 'AbortError') return;
        log.reason('Playing failed, trying once more', error, { logErrorAsWarn: true })();
        element.pause();
        return element.play();
      });
      log.i('Playing', what)();
      return true;
    } catch (error) {
      log.reason(`Playing ${what}`, error)();
      return false;
    }
  }

  /** Tried again with every sound, as the device may be back; the user is told once. */
  private async route(): Promise<void> {
    const { element, device } = this;
    const wanted = getSinkId(device);
    // Browsers without a choice of speakers do not name one, and play on the system's.
    if (PlatformInfo.isMobile() || (element.sinkId ?? '') === wanted) return;
    try {
      await element.setSinkId(wanted);
      this.refused = undefined;
    } catch (error) {
      log.reason('The sound stays on the device it had', error, { logErrorAsWarn: true })();
      if (this.refused !== wanted) this.onDeviceError(device?.label ?? '');
      this.refused = wanted;
    }
  }
}

function remoteAudioElement(): HTMLAudioElement {
  const id = 'remoteAudio';
  const found = document.getElementById(id);
  if (found instanceof HTMLAudioElement) return found;
  const element = Object.assign(document.createElement('audio'), { id, autoplay: true, hidden: true });
  document.body.append(element);
  return element;
}
