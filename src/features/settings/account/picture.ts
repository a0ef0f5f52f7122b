/** The picture as it is moved and enlarged inside its square. */
export interface Fitting {
  readonly zoom: number;
  /** In pixels of the square. */
  readonly x: number;
  readonly y: number;
}

export const unmoved: Fitting = { zoom: 1, x: 0, y: 0 };

const largest = 1024;

export interface Drawing {
  readonly side: number;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Without zoom, the picture touches the square with its longer side. */
export function fit(width: number, height: number, { zoom, x, y }: Fitting): Drawing {
  const side = Math.min(largest, Math.max(width, height));
  const scale = (side / Math.max(width, height)) * zoom;
  const drawn = { width: width * scale, height: height * scale };
  return { side, ...drawn, x: (side - drawn.width) / 2 + x, y: (side - drawn.height) / 2 + y };
}
