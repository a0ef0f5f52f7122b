import type { Bounds } from '../windows/placement';

export type Side = 'left' | 'right';

/** Windows lie a little beside the place that they were given: some systems count their shadow, others their frame. */
const marginPixels = 32;

/** Half of the screen; a window that fills that half already gets three quarters. */
export function tile(window: Bounds, screen: Bounds, side: Side): Bounds {
  const place = (share: number): Bounds => {
    const width = Math.round(screen.width * share);
    const x = side === 'left' ? screen.x : screen.x + screen.width - width;
    return { x: Math.floor(x), y: screen.y, width, height: screen.height };
  };
  const half = place(0.5);
  const fillsHalf = (['x', 'y', 'width', 'height'] as const).every(
    (field) => Math.abs(window[field] - half[field]) <= marginPixels,
  );
  return fillsHalf ? place(0.75) : half;
}
