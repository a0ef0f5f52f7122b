import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { StreamEvent, StreamRecord, TrackRecord } from '../bridge/web-rtc-bridge';
import { NativeMediaStreamTrack } from './media-stream-track';
import { addHandlerMembers, eventWith, webRtcBridge } from './native-object';

const log = getLogger('NativeWebRtc');
const registry = new Map<string, NativeMediaStream>();
/** The page has its own, which a phone's telephony can't use. */
const PlatformStream = globalThis.MediaStream;

type Given = readonly NativeMediaStreamTrack[] | NativeMediaStream;

const platformTypes = [PlatformStream, globalThis.MediaStreamTrack].filter(Boolean);
const isOfPlatform = (value: unknown) => platformTypes.some((type) => value instanceof type);

/** Tracks that belong together, as the shell plays and sends them. */
export class NativeMediaStream extends EventTarget {
  declare onaddtrack: MediaStream['onaddtrack'];
  declare onremovetrack: MediaStream['onremovetrack'];
  readonly id: string;
  active = true;
  connected = false;

  private readonly audio = new Map<string, NativeMediaStreamTrack>();
  private readonly video = new Map<string, NativeMediaStreamTrack>();
  /** The shell has a stream under this id. */
  private native = false;
  private readonly calls = PromiseHelper.serialize();

  constructor(given: Given = [], id: string = IdGenerator.createUuid()) {
    super();
    this.id = id;
    if (isOfPlatform(given) || (Array.isArray(given) && given.some(isOfPlatform))) {
      log.e('A stream of the page was made in a phone')();
      // biome-ignore lint/correctness/noConstructorReturn: whoever has tracks of the page can only use its own stream
      return new PlatformStream(given as never) as never;
    }
    const tracks = given instanceof NativeMediaStream ? given.getTracks() : given;
    if (!Array.isArray(tracks)) {
      throw new TypeError("Failed to construct 'MediaStream': No matching constructor signature.");
    }
    registry.set(id, this);
    this.addTracks(tracks);
  }

  /** For a stream that the shell has already. */
  static create(record: StreamRecord): NativeMediaStream {
    const tracksOf = (name: 'audioTracks' | 'videoTracks') =>
      Object.values(record[name] ?? {}).map((track) => {
        if (!track?.id) throw new Error(`missing track id in data.${name}: ${JSON.stringify(track)}`);
        return NativeMediaStreamTrack.findOrCreate(track);
      });
    const stream = new NativeMediaStream([], record.id);
    stream.native = true;
    stream.addTracks([...tracksOf('audioTracks'), ...tracksOf('videoTracks')], true);
    return stream;
  }

  static findOrCreate(record: StreamRecord): NativeMediaStream {
    return registry.get(record.id) ?? NativeMediaStream.create(record);
  }

  static processEvent({ streamId, type, track }: StreamEvent): void {
    registry.get(streamId)?.onEvent(type, track);
  }

  static processDestroyed({ streamId }: { readonly streamId: string }): void {
    registry.get(streamId)?.markDestroyed();
  }

  /** For whoever compares records with streams in them. */
  equals(other: unknown): boolean {
    return this === other;
  }

  getAudioTracks = () => [...this.audio.values()];
  getVideoTracks = () => [...this.video.values()];
  getTracks = () => [...this.getAudioTracks(), ...this.getVideoTracks()];
  getTrackById = (id: string) => this.audio.get(id) ?? this.video.get(id) ?? null;
  addTrack = (track: NativeMediaStreamTrack) => this.addTracks([track]);
  clone = () => new NativeMediaStream(this.getTracks().map((track) => track.clone()));

  addTracks(tracks: readonly NativeMediaStreamTrack[] | undefined, fromShell = false): void {
    if (!tracks?.length) return;
    if (!this.active) throw new Error('Cannot add tracks to an inactive stream');
    for (const track of tracks) NativeMediaStreamTrack.check(track);
    const added = tracks.filter((track) => !this.getTrackById(track.id));
    for (const track of added) this.enter(track);

    if (!fromShell) {
      const ids = added.map(({ id }) => id);
      if (this.native) {
        for (const id of ids) this.call((bridge) => bridge.mediaStreamAddTrack(this.id, id));
      } else {
        this.native = true;
        this.call(async (bridge) => {
          await bridge.mediaStreamCreate(this.id, ids);
          log.d('mediaStreamCreate done')();
        });
      }
    }
    this.dispatchEvent(new Event('update'));
    for (const track of added) this.dispatchEvent(eventWith('addtrack', { track }));
    this.emitConnected();
  }

  removeTrack(track: NativeMediaStreamTrack): void {
    if (!this.active) return;
    NativeMediaStreamTrack.check(track);
    if (!this.getTrackById(track.id)) return;
    this.tracksOf(track.kind).delete(track.id);
    this.call((bridge) => bridge.mediaStreamRemoveTrack(this.id, track.id));
    this.dispatchEvent(new Event('update'));
    this.dispatchEvent(eventWith('removetrack', { track }));
    this.checkActive();
  }

  /** A stream without a live track is over, and the shell may forget it. */
  checkActive(): void {
    if (!this.active || this.getTracks().some(({ readyState }) => readyState !== 'ended')) return;
    this.markDestroyed();
    if (this.native) this.call((bridge) => bridge.mediaStreamRelease(this.id));
    else log.d('not releasing uninitialized stream')();
  }

  /** The connection that brings it is through. */
  emitConnected(): void {
    if (this.connected) return;
    this.connected = true;
    this.dispatchEvent(new Event('connected'));
  }

  onEvent(type: StreamEvent['type'], record: TrackRecord): void {
    if (type === 'addtrack') {
      if (this.getTrackById(record.id)) return;
      if (!record.id) throw new Error('addtrack event without id');
      const track = NativeMediaStreamTrack.findOrCreate(record);
      if (track.kind === 'audio' || track.kind === 'video') this.enter(track);
      this.dispatchEvent(eventWith('addtrack', { track }));
      this.dispatchEvent(new Event('update'));
      return;
    }
    const track = this.getTrackById(record.id);
    if (!track) return;
    this.tracksOf(track.kind).delete(track.id);
    this.dispatchEvent(eventWith('removetrack', { track }));
    this.dispatchEvent(new Event('update'));
    this.checkActive();
  }

  private enter(track: NativeMediaStreamTrack): void {
    this.tracksOf(track.kind).set(track.id, track);
    // A track that is stopped here says "change", one that ends by itself says both.
    track.addEventListener('change', () => {
      if (track.readyState === 'ended') this.checkActive();
    });
  }

  private tracksOf(kind: string): Map<string, NativeMediaStreamTrack> {
    if (kind === 'audio') return this.audio;
    if (kind === 'video') return this.video;
    throw new Error(`unknown kind attribute: ${kind}`);
  }

  private markDestroyed(): void {
    this.active = false;
    registry.delete(this.id);
    this.dispatchEvent(new Event('inactive'));
  }

  /** One after the other; what one of them comes to, the next does not ask. */
  private call(action: (bridge: ReturnType<typeof webRtcBridge>) => Promise<unknown>): void {
    this.calls
      .invoke(async () => action(webRtcBridge()))
      .catch((error) => log.reason('A stream of the phone', error, { logErrorAsWarn: true })());
  }
}

addHandlerMembers(NativeMediaStream, 'addtrack', 'removetrack');
