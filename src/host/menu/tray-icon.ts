import { type NativeImage, nativeImage } from 'electron';
import type { TrayState } from './templates';

type Color = readonly [blue: number, green: number, red: number];

const colors: Readonly<Record<Exclude<TrayState, 'online'>, Color>> = {
  offline: [150, 140, 130],
  doNotDisturb: [60, 50, 220],
  ringing: [90, 190, 40],
};

/** Twice what the tray shows, for fine screens. */
const pixels = 32;

/** The application's icon, with a dot in the colour of the state. */
export function trayIcon(iconPath: string, state: TrayState): NativeImage {
  const icon = nativeImage.createFromPath(iconPath);
  if (icon.isEmpty()) return icon;
  const bitmap = icon.resize({ width: pixels, height: pixels }).toBitmap();
  if (state !== 'online') paintDot(bitmap, pixels, colors[state]);
  return nativeImage.createFromBitmap(bitmap, { width: pixels, height: pixels, scaleFactor: 2 });
}

/** In the lower right corner, with a clear ring around it; the bitmap has four bytes for each pixel. */
function paintDot(bitmap: Buffer, width: number, color: Color): void {
  const radius = width * 0.26;
  const center = width - radius - 0.5;
  for (let y = 0; y < width; y++) {
    for (let x = 0; x < width; x++) {
      const distance = Math.hypot(x - center, y - center);
      const at = (y * width + x) * 4;
      if (distance <= radius) bitmap.set([...color, 255], at);
      else if (distance <= radius + 2) bitmap.set([0, 0, 0, 0], at);
    }
  }
}
