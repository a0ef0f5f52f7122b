import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('Camera');

type Abilities = MediaTrackCapabilities & {
  readonly torch?: boolean | readonly boolean[];
  readonly zoom?: { readonly min?: number; readonly max?: number };
};
type Wishes = MediaTrackConstraintSet & { readonly torch?: boolean; readonly zoom?: number };

const abilitiesOf = (track: MediaStreamTrack): Abilities => track.getCapabilities?.() ?? {};

/** Phones have a camera on either side. */
export const canTurnCamera = (track: MediaStreamTrack): boolean => {
  const { facingMode = [] } = abilitiesOf(track);
  return facingMode.includes('user') && facingMode.includes('environment');
};

/** The torch belongs to one of the cameras, so it goes out with the other. */
export function turnCamera(track: MediaStreamTrack): Promise<void> {
  const facingMode = track.getSettings().facingMode === 'environment' ? 'user' : 'environment';
  return change(track, { facingMode: { ideal: facingMode }, torch: undefined });
}

export const hasTorch = (track: MediaStreamTrack): boolean => {
  const { torch } = abilitiesOf(track);
  return Array.isArray(torch) ? torch.includes(true) && torch.includes(false) : !!torch;
};

export function toggleTorch(track: MediaStreamTrack): Promise<void> {
  const { torch } = track.getSettings() as { readonly torch?: boolean };
  return change(track, { torch: !torch });
}

export const canZoom = (track: MediaStreamTrack): boolean => {
  const { min = 1, max = min } = abilitiesOf(track).zoom ?? {};
  return max > min;
};

/** Twice as near with each press, and from the nearest back to the widest. */
export function zoomCamera(track: MediaStreamTrack): Promise<void> {
  const { min = 1, max = min } = abilitiesOf(track).zoom ?? {};
  const { zoom: now = min } = track.getSettings() as { readonly zoom?: number };
  return change(track, { zoom: now >= max ? min : Math.min(now * 2, max) });
}

/** All other wishes stay in force. */
async function change(track: MediaStreamTrack, wishes: Wishes): Promise<void> {
  const all: Wishes = { ...track.getConstraints(), ...wishes };
  const set = Object.entries(all).filter(([, value]) => value !== undefined);
  await track.applyConstraints(Object.fromEntries(set)).catch((error) => log.reason('Changing it', error)());
}
