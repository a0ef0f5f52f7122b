/** Draws people before another background. */
export interface Composer {
  readonly canvas: HTMLCanvasElement;
  /** The mask is opaque where somebody is. */
  draw(frame: HTMLCanvasElement, mask: ImageBitmap): void;
  destroy(): void;
}

export interface ComposerSettings {
  readonly width: number;
  readonly height: number;
  /** Without one, the real background is blurred. */
  readonly background?: CanvasImageSource;
  readonly blur: number;
}

export type VideoPipeline = 'webgl' | 'webgpu' | 'cpu';

export function createCanvas(width: number, height: number): HTMLCanvasElement {
  return Object.assign(document.createElement('canvas'), { width, height });
}

/** For machines without a graphics card. */
export function canvasComposer(settings: ComposerSettings): Composer {
  const { width, height, background, blur } = settings;
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Nothing can be drawn here');
  return {
    canvas,
    draw(frame, mask) {
      const draw = (how: GlobalCompositeOperation, image: CanvasImageSource) => {
        context.globalCompositeOperation = how;
        context.drawImage(image, 0, 0, width, height);
      };
      draw('copy', mask);
      draw('source-in', frame);
      if (!background) context.filter = `blur(${blur}px)`;
      draw('destination-over', background ?? frame);
      context.filter = 'none';
    },
    destroy() {},
  };
}
