import { expect, it, vi } from 'vitest';
import { TrackConstraintHelper } from './track-constraint-helper';

function camera(abilities: object, settings: object = {}) {
  const applyConstraints = vi.fn(async () => {});
  const track = {
    getCapabilities: () => abilities,
    getSettings: () => settings,
    getConstraints: () => ({ width: 640, torch: { ideal: true } }),
    applyConstraints,
  } as unknown as MediaStreamTrack;
  return { helper: new TrackConstraintHelper(track), applyConstraints };
}

const phone = { facingMode: ['user', 'environment'], torch: [true, false], zoom: { min: 1, max: 3 } };

it.each<[string, (helper: TrackConstraintHelper) => Promise<void>, object]>([
  [
    'turns the camera, whose torch goes out',
    (one) => one.setFacingMode('user'),
    { facingMode: { ideal: 'user' } },
  ],
  ['switches the torch', (one) => one.setTorch(false), { torch: { ideal: false } }],
  [
    'comes no nearer than the camera can',
    (one) => one.zoomFurther(),
    { torch: { ideal: true }, zoom: { ideal: 3 } },
  ],
])('%s, and keeps all other wishes', async (_, change, changed) => {
  const { helper, applyConstraints } = camera(phone, { facingMode: 'environment', zoom: 2 });
  await change(helper);
  expect(applyConstraints).toHaveBeenCalledExactlyOnceWith({ width: 640, ...changed });
});

it('asks nothing of a camera that can do none of it', async () => {
  const { helper, applyConstraints } = camera({ facingMode: ['user'], torch: [false] });
  await Promise.all([helper.setFacingMode('environment'), helper.setTorch(true), helper.zoomFurther()]);
  expect(applyConstraints).not.toHaveBeenCalled();
});
