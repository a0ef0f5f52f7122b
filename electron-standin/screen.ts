/*
 * Tells which displays there are and which is closest to a point. The answers come from the list
 * that `read` fills from the desktop, so it must have finished before the rest is used.
 */
import { EventEmitter } from 'node:events';
import type { Display, Screen as ElectronScreen, Point, Rectangle } from 'electron';
import type { X11Desktop } from './x11-desktop';

type Surface = Pick<
  ElectronScreen,
  'getAllDisplays' | 'getPrimaryDisplay' | 'getDisplayNearestPoint' | 'getDisplayMatching'
>;

class Screen extends EventEmitter implements Surface {
  private displays: Display[] = [];

  async read(desktop: X11Desktop): Promise<void> {
    const { areas, workArea } = await desktop.screens();
    this.displays = areas.map(
      (bounds, index) =>
        ({ id: index + 1, bounds, workArea: common(bounds, workArea), scaleFactor: 1 }) as Display,
    );
  }

  getAllDisplays = () => this.displays;
  getPrimaryDisplay = () => this.displays[0]!;

  getDisplayNearestPoint(point: Point): Display {
    const distances = this.displays.map(({ bounds }) => distance(bounds, point));
    // At equal distance the earlier display wins.
    return this.displays[distances.indexOf(Math.min(...distances))]!;
  }

  getDisplayMatching({ x, y, width, height }: Rectangle): Display {
    // The rectangle's centre decides, not the size of the overlap.
    return this.getDisplayNearestPoint({ x: x + width / 2, y: y + height / 2 });
  }
}

export const screen = new Screen();

/**
 * Zero inside the rectangle. From x 0 and width 1920, a point at 2000 is 80 away horizontally.
 */
function distance({ x, y, width, height }: Rectangle, point: Point): number {
  return Math.hypot(
    Math.max(x - point.x, 0, point.x - x - width),
    Math.max(y - point.y, 0, point.y - y - height),
  );
}

/** The window manager tells one free area for all screens together. */
function common(screen: Rectangle, free: Rectangle | undefined): Rectangle {
  if (!free) return screen;
  const x = Math.max(screen.x, free.x);
  const y = Math.max(screen.y, free.y);
  const width = Math.min(screen.x + screen.width, free.x + free.width) - x;
  const height = Math.min(screen.y + screen.height, free.y + free.height) - y;
  // A 1920×1080 screen at 0,0 and a free area of 3840×1050 at 0,30 share 1920×1050 at 0,30;
  // without overlap the whole screen counts.
  return width > 0 && height > 0 ? { x, y, width, height } : screen;
}
