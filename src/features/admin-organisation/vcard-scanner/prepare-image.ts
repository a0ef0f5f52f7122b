export interface PictureLook {
  /** In pixels. */
  readonly blur: number;
  /** In percent. */
  readonly contrast: number;
}

/** What lies this close to the brightness of the card is card, not ink. */
const sameBrightness = 20;

/** Makes letters stand out. */
export async function prepareForReading(picture: Blob, { blur, contrast }: PictureLook): Promise<Blob> {
  const bitmap = await createImageBitmap(picture);
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  const context = canvas.getContext('2d')!;
  context.filter = `blur(${blur}px) contrast(${contrast}%)`;
  context.drawImage(bitmap, 0, 0);
  bitmap.close();
  const image = context.getImageData(0, 0, canvas.width, canvas.height);
  whitenBackground(image.data);
  context.putImageData(image, 0, 0);
  return canvas.convertToBlob({ type: 'image/jpeg' });
}

/** The pixel in the middle stands for the background; four bytes make a pixel. */
export function whitenBackground(bytes: Uint8ClampedArray): void {
  const count = bytes.length / 4;
  if (count < 3) return;
  const brightness = (pixel: number) => {
    const [red = 0, green = 0, blue = 0] = bytes.subarray(pixel * 4);
    return 0.299 * red + 0.587 * green + 0.114 * blue;
  };
  const background = brightness(Math.ceil(count / 2));
  for (let pixel = 0; pixel < count; pixel++) {
    // Rounding must not decide about a pixel at the very edge.
    const distance = Math.abs(brightness(pixel) - background);
    if (distance <= sameBrightness + 1e-9) bytes.fill(255, pixel * 4, pixel * 4 + 3);
  }
}
