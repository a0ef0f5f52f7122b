import type { TrackEvent, TrackRecord } from '../bridge/web-rtc-bridge';

/** The tracks of the browser by the ids under which the page knows them. */
export class FakeTracks {
  private readonly tracks = new Map<string, MediaStreamTrack>();
  private readonly ids = new Map<MediaStreamTrack, string>();

  constructor(private readonly tell: (event: TrackEvent) => void) {}

  get(id: string | null | undefined): MediaStreamTrack | undefined {
    return this.tracks.get(id ?? '');
  }

  enter(track: MediaStreamTrack, wantedId = track.id): TrackRecord {
    const id = this.ids.get(track) ?? wantedId;
    if (!this.tracks.has(id)) {
      this.tracks.set(id, track);
      this.ids.set(track, id);
      const tell = () => this.tell({ trackId: id, track: recordOf(track, id) });
      for (const event of ['ended', 'mute', 'unmute']) track.addEventListener(event, tell);
    }
    return recordOf(track, id);
  }

  clone(id: string, cloneId: string): void {
    const track = this.tracks.get(id);
    if (track) this.enter(track.clone(), cloneId);
  }

  setEnabled(id: string, enabled: boolean): void {
    const track = this.tracks.get(id);
    if (track) track.enabled = enabled;
  }

  stop(id: string): void {
    this.tracks.get(id)?.stop();
  }
}

function recordOf(track: MediaStreamTrack, id: string): TrackRecord {
  const { kind, label, enabled, muted, readyState } = track;
  const plain = <T>(value: T): T => JSON.parse(JSON.stringify(value));
  return {
    id,
    kind: kind as TrackRecord['kind'],
    label,
    enabled,
    muted,
    readyState,
    settings: plain(track.getSettings()),
    capabilities: plain(track.getCapabilities?.() ?? {}),
  };
}
