const [column, gap, margin] = [859, 10, 20];

/** In percent, so that whole columns fill the width without any of them getting hard to read. */
export function zoomFor(width: number): number {
  if (!(width > 0)) return 100;
  const fitting = (width - margin) / (column + gap);
  const whole = Math.floor(fitting);
  const rest = fitting - whole;
  const widthOf = (columns: number) => margin + column * columns + gap * (columns - 1);
  const columns = rest >= 0.66 ? whole + 1 : rest <= 0.15 ? whole : 0;
  const zoom = columns > 0 ? (width / widthOf(columns)) * 100 : 100;
  return zoom < 50 || zoom > 150 ? 100 : zoom;
}
