/*
 * Offers the shell's microphone, cameras and screen through the operations of the browser's
 * mediaDevices. A request for media is checked, waits for the shell's capabilities, is converted
 * with their constraint tables, and ends as a stream object of the page. Events about devices go
 * to the target given to the constructor, since this class is no EventTarget itself.
 */
import { getLogger } from '#foundation/contract/logging';
import type { RtcCapabilities, WebRTCBridge } from '../bridge/web-rtc-bridge';
import { InitPromiseHelper } from '../services/init-promise-helper';
import { toNativeConstraints } from './constraints';
import { NativeMediaStream } from './media-stream';

const log = getLogger('NativeWebRtc');

type Wanted = Readonly<Record<'audio' | 'video' | 'screen', unknown>>;

/** The microphone, the cameras and the screen of the phone. */
export class NativeMediaDevices {
  rtcCapabilities?: RtcCapabilities;
  private readonly initialized = new InitPromiseHelper();
  private supported: MediaTrackSupportedConstraints = {};

  constructor(
    private readonly bridge: Pick<WebRTCBridge, 'enumerateDevices' | 'getUserMedia' | 'onDeviceChange'>,
    /** Carries the events, as the page has known it from the start. */
    target: EventTarget,
  ) {
    bridge.onDeviceChange.on(() => void target.dispatchEvent(new Event('devicechange')));
  }

  setSupportedConstraints(capabilities: RtcCapabilities): void {
    // Stored before the waiting calls are released, because they read it as soon as they go on.
    this.rtcCapabilities = capabilities;
    this.initialized.resolveInitialized();
    const { supportedAudioConstraints, supportedVideoConstraints, supportedScreenConstraints } = capabilities;
    const tables = [supportedAudioConstraints, supportedVideoConstraints, supportedScreenConstraints];
    // A constraint counts as supported when one of the three tables has it; a name found in
    // several tables appears once.
    this.supported = Object.fromEntries(tables.flatMap(Object.keys).map((name) => [name, true]));
  }

  /**
   * This and the operations below are arrow functions, so they can be put on another object and
   * still work on this one. Before the capabilities arrive the answer is an empty object.
   */
  getSupportedConstraints = (): MediaTrackSupportedConstraints => this.supported;

  enumerateDevices = async (): Promise<MediaDeviceInfo[]> => {
    const devices = await this.bridge.enumerateDevices();
    // The copy made by toJSON comes from the plain device and so doesn't contain the function
    // itself.
    return devices.map((device) => ({ ...device, toJSON: () => ({ ...device }) }));
  };

  getDisplayMedia = async (): Promise<never> => {
    throw new Error('Method not implemented.');
  };

  getUserMedia = async (wanted?: Partial<Wanted>): Promise<NativeMediaStream> => {
    // The key matters, not its value; the test for truth is there because null is an "object" too.
    // Asking for the screen alone is refused.
    const asks = (name: string) => typeof wanted === 'object' && wanted && Object.hasOwn(wanted, name);
    if (!asks('audio') && !asks('video')) {
      throw new TypeError('constraints must be an object with at least "audio" or "video" keys');
    }
    log.i('getUserMedia', wanted)();
    // Before that, the phone would seem to know no constraint at all.
    await this.initialized.awaitInitialized();
    // Read after the wait, since before it the field may still be undefined.
    const known = this.rtcCapabilities;
    // The name goes into the path, so an error reads like "getUserMedia constraints.video.width:
    // not a number". Such an error rejects the call before the shell is asked for anything.
    const constraintsFor = (name: keyof Wanted, table: RtcCapabilities['supportedAudioConstraints'] = {}) =>
      toNativeConstraints(wanted?.[name], `getUserMedia constraints.${name}`, table);
    const stream = await this.bridge.getUserMedia({
      audio: constraintsFor('audio', known?.supportedAudioConstraints),
      video: constraintsFor('video', known?.supportedVideoConstraints),
      screen: constraintsFor('screen', known?.supportedScreenConstraints),
    });
    log.i('getUserMedia answered', stream)();
    return NativeMediaStream.create(stream);
  };
}
