import type { Rect, VideoLayoutRequest, VideoLayoutResult } from './layout';

type Shape = 'Wide' | 'Tall' | 'VeryTall';

function shapeOf(width: number, height: number): Shape {
  if (height > 2 * width) return 'VeryTall';
  return height > width ? 'Tall' : 'Wide';
}

/** As square as possible. */
function gridColumns(count: number, shape: Shape): number {
  if (count === 2) return shape === 'Tall' ? 1 : 2;
  if (count === 3) return shape === 'VeryTall' ? 1 : 2;
  return Math.ceil(Math.sqrt(count));
}

/** As many side by side as can still be recognised. */
function preferredColumns(count: number, shape: Shape): number {
  if (shape === 'Tall') return count >= 3 ? 2 : 1;
  if (shape === 'VeryTall') return count > 3 ? 2 : 1;
  if (count === 4) return 2;
  return Math.min(count, count <= 6 ? 3 : 4);
}

const layoutWith =
  (columnsFor: (count: number, shape: Shape) => number) =>
  (request: VideoLayoutRequest): VideoLayoutResult => {
    const { availableWidth: width, availableHeight: height, participantIds, focusParticipantId } = request;
    const columns = columnsFor(participantIds.length, shapeOf(width, height));
    const rectByParticipantId = layoutTilesInGrid(request, columns);
    return { width, height, rectByParticipantId, participantFocused: focusParticipantId };
  };

export const gridLayout = layoutWith(gridColumns);
export const preferColumnsLayout = layoutWith(preferredColumns);

/** Row by row; the last one is centred. */
function layoutTilesInGrid(
  { availableWidth, availableHeight, participantIds, gap }: VideoLayoutRequest,
  columns: number,
): ReadonlyMap<string, Rect> {
  const count = participantIds.length;
  const rows = Math.ceil(count / columns);
  const width = Math.floor((availableWidth - (columns - 1) * gap) / columns);
  const height = Math.floor((availableHeight - (rows - 1) * gap) / rows);
  const empty = rows * columns - count;
  const lastRowStart = Math.floor((empty * (width + gap)) / 2);
  return new Map(
    participantIds.map((id, index) => {
      const row = Math.floor(index / columns);
      const start = row === rows - 1 ? lastRowStart : 0;
      return [id, { x: start + (index % columns) * (width + gap), y: row * (height + gap), width, height }];
    }),
  );
}
