import { createCanvas } from './composer';

const folder = 'assets/base/general/backgrounds';
const files = ['wall', 'window', 'shelf'];
let images: Promise<readonly HTMLImageElement[]> | undefined;

/** Those that come with the application, in the order in which filters name them. */
export function getBgImages(): Promise<readonly HTMLImageElement[]> {
  images ??= Promise.all(
    files.map(async (name) => {
      const image = Object.assign(new Image(), { src: `${folder}/${name}.svg` });
      await image.decode();
      return image;
    }),
  );
  return images;
}

/** Fills a picture of the given size, and loses what stands over at the sides. */
export function cover(image: HTMLImageElement, width: number, height: number): HTMLCanvasElement {
  const canvas = createCanvas(width, height);
  const scale = Math.max(width / image.width, height / image.height);
  const [w, h] = [image.width * scale, image.height * scale];
  canvas.getContext('2d')?.drawImage(image, (width - w) / 2, (height - h) / 2, w, h);
  return canvas;
}
