import { getLogger } from '#foundation/contract/logging';

const log = getLogger('TrackConstraintHelper');

type Abilities = MediaTrackCapabilities & {
  readonly torch?: boolean | readonly boolean[];
  readonly zoom?: { readonly min?: number; readonly max?: number };
};
type Settings = MediaTrackSettings & { readonly torch?: boolean; readonly zoom?: number };
type Wishes = MediaTrackConstraintSet & {
  readonly torch?: { readonly ideal: boolean };
  readonly zoom?: { readonly ideal: number };
};

/** Changes a camera while it runs: on which side of the phone it looks, how near it shows things, and its light. */
export class TrackConstraintHelper {
  constructor(private readonly track: MediaStreamTrack) {}

  /** Phones have a camera on either side. */
  get canChangeFacingMode(): boolean {
    const { facingMode = [] } = this.abilities;
    return facingMode.includes('user') && facingMode.includes('environment');
  }

  get facingMode(): string | undefined {
    return this.settings.facingMode;
  }

  /** The torch belongs to one of the cameras, so it goes out with the other. */
  async setFacingMode(facingMode: 'user' | 'environment'): Promise<void> {
    if (!this.canChangeFacingMode || facingMode === this.facingMode) return;
    await this.overrideConstraints({ facingMode: { ideal: facingMode }, torch: undefined });
  }

  get canZoom(): boolean {
    const { min = 1, max = min } = this.abilities.zoom ?? {};
    return max > min;
  }

  /** Twice as near with each step, and from the nearest back to the widest. */
  async zoomFurther(): Promise<void> {
    if (!this.canZoom) return;
    const { min = 1, max = min } = this.abilities.zoom ?? {};
    const { zoom = min } = this.settings;
    await this.overrideConstraints({ zoom: { ideal: zoom >= max ? min : Math.min(zoom * 2, max) } });
  }

  get canTorch(): boolean {
    const { torch } = this.abilities;
    return Array.isArray(torch) ? torch.includes(true) && torch.includes(false) : !!torch;
  }

  get torch(): boolean {
    return !!this.settings.torch;
  }

  async setTorch(on: boolean): Promise<void> {
    if (this.canTorch) await this.overrideConstraints({ torch: { ideal: on } });
  }

  private get abilities(): Abilities {
    return this.track.getCapabilities?.() ?? {};
  }

  private get settings(): Settings {
    return this.track.getSettings();
  }

  /** All other wishes stay in force. */
  private async overrideConstraints(wishes: Wishes): Promise<void> {
    const all: Wishes = { ...this.track.getConstraints(), ...wishes };
    const set = Object.entries(all).filter(([, value]) => value !== undefined);
    await this.track
      .applyConstraints(Object.fromEntries(set))
      .catch((error) => log.reason('Changing the camera', error)());
  }
}
