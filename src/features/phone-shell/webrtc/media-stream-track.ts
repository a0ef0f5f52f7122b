import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import type { TrackEvent, TrackRecord } from '../bridge/web-rtc-bridge';
import { addHandlerMembers, webRtcBridge } from './native-object';

const log = getLogger('NativeWebRtc');
const known = new Map<string, NativeMediaStreamTrack>();

/** Stands for a track that the shell has: there is one for each of them. */
export class NativeMediaStreamTrack extends EventTarget implements MediaStreamTrack {
  declare onended: MediaStreamTrack['onended'];
  declare onmute: MediaStreamTrack['onmute'];
  declare onunmute: MediaStreamTrack['onunmute'];
  readonly id: string;
  readonly kind: string;
  contentHint = '';

  /** Use `findOrCreate`. */
  private constructor(private state: TrackRecord) {
    super();
    this.id = state.id;
    this.kind = state.kind;
    known.set(state.id, this);
  }

  static findOrCreate(record: TrackRecord): NativeMediaStreamTrack {
    const track = known.get(record.id);
    track?.update(record);
    return track ?? new NativeMediaStreamTrack(record);
  }

  /** Fails for anything else, above all for the tracks of the page's own platform. */
  static check(value: unknown, context = 'argument'): asserts value is NativeMediaStreamTrack {
    if (value instanceof NativeMediaStreamTrack) return;
    throw new Error(`${context} must be an instance of NativeMediaStreamTrack`);
  }

  static processStateEvent({ trackId, track }: TrackEvent): void {
    known.get(trackId)?.update(track);
  }

  static processDestroyed({ trackId }: { readonly trackId: string }): void {
    known.get(trackId)?.end();
  }

  /** For whoever compares records with tracks in them. */
  equals(other: unknown): boolean {
    return this === other;
  }

  get label(): string {
    return this.state.label ?? '';
  }

  get muted(): boolean {
    return this.state.muted ?? false;
  }

  get readyState(): MediaStreamTrackState {
    return this.state.readyState ?? 'live';
  }

  get enabled(): boolean {
    return this.state.enabled ?? true;
  }

  set enabled(enabled: boolean) {
    if (enabled === this.enabled) return;
    this.state = { ...this.state, enabled };
    webRtcBridge().mediaTrackSetEnabled(this.id, enabled);
  }

  getSettings = (): MediaTrackSettings => this.state.settings ?? {};
  getCapabilities = (): MediaTrackCapabilities => this.state.capabilities ?? {};
  getConstraints = (): MediaTrackConstraints => ({});

  async applyConstraints(constraints?: MediaTrackConstraints): Promise<void> {
    log.w('A track of the phone keeps its settings', constraints)();
  }

  clone(): NativeMediaStreamTrack {
    const id = IdGenerator.createUuid();
    webRtcBridge().mediaTrackClone(this.id, id);
    return new NativeMediaStreamTrack({ ...this.state, id });
  }

  /** As with standard tracks, whoever stops one hears no event. */
  stop(): void {
    if (this.readyState === 'ended') return;
    this.state = { ...this.state, readyState: 'ended' };
    known.delete(this.id);
    webRtcBridge().mediaTrackStop(this.id);
    this.dispatchEvent(new Event('change'));
  }

  private update(changes: Partial<TrackRecord>): void {
    const { readyState, muted } = this;
    if (readyState === 'ended') return;
    this.state = { ...this.state, ...changes, id: this.id };
    if (changes.readyState === 'ended') {
      known.delete(this.id);
      this.dispatchEvent(new Event('ended'));
    }
    if (this.muted !== muted) this.dispatchEvent(new Event(this.muted ? 'mute' : 'unmute'));
    this.dispatchEvent(new Event('change'));
  }

  private end(): void {
    this.update({ readyState: 'ended' });
  }
}

addHandlerMembers(NativeMediaStreamTrack, 'ended', 'mute', 'unmute');
