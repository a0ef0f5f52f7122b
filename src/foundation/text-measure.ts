import { LruCache } from './lru-cache';

type Measure = (text: string, font: string) => number;

const widths = new Map<string, LruCache<string, number>>();
let surface: OffscreenCanvasRenderingContext2D | null | undefined;

const measureOnSurface: Measure = (text, font) => {
  surface ??= new OffscreenCanvas(1, 1).getContext('2d');
  if (!surface) return 0;
  surface.font = font;
  return surface.measureText(text).width;
};

export const TextMeasure = {
  /** In whole pixels, for what has to be placed before it is drawn. */
  getLengthOfTextInPixel(
    text: string,
    size = 14,
    family = 'Hanken Grotesk, sans-serif',
    style = 'normal',
    measure = measureOnSurface,
  ): number {
    if (!text) return 0;
    const font = `${style} ${size}px ${family}`;
    const known = widths.get(font) ?? new LruCache<string, number>(100);
    widths.set(font, known);
    const width = known.get(text) ?? Math.ceil(measure(text, font));
    known.set(text, width);
    return width;
  },
};
