import { type Bounds, type Displays, nearestDisplay } from './placement';

/** Window managers round and add frames, so a window that fills its half is a little off. */
const margin = 10;

/** The half of the screen on that side; for a window that fills it already, three quarters. */
export function tileWindow(side: 'Left' | 'Right', window: Bounds, displays: Displays): Bounds {
  // What lies under a task bar can't be reached, such as the line for a new message.
  const { workArea: screen } = nearestDisplay(window, displays);
  const place = (share: number): Bounds => {
    const width = Math.round(screen.width * share);
    const x = side === 'Left' ? screen.x : screen.x + screen.width - width;
    // A screen may stand higher or lower than the main one.
    return { x, y: screen.y, width, height: screen.height };
  };
  const half = place(0.5);
  const fills = (['x', 'y', 'width', 'height'] as const).every(
    (edge) => Math.abs(window[edge] - half[edge]) <= margin,
  );
  return fills ? place(0.75) : half;
}
