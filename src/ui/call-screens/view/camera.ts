import { getLogger } from '../../../foundation/contract/logging';

const log = getLogger('Camera');

type Abilities = MediaTrackCapabilities & { readonly torch?: boolean | readonly boolean[] };
type Wishes = MediaTrackConstraintSet & { readonly torch?: boolean };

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

/** All other wishes stay in force. */
async function change(track: MediaStreamTrack, wishes: Wishes): Promise<void> {
  const all: Wishes = { ...track.getConstraints(), ...wishes };
  const set = Object.entries(all).filter(([, value]) => value !== undefined);
  await track.applyConstraints(Object.fromEntries(set)).catch((error) => log.reason('Changing it', error)());
}
