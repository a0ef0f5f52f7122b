import {
  duplicateKey,
  emptyRect,
  type Rect,
  type VideoLayoutRequest,
  type VideoLayoutResult,
} from './layout';

interface FocusAreas {
  readonly focus: Rect;
  readonly separator: Rect;
  readonly participantsArea: Rect;
}

/** On which side of the large picture the others are. */
export type StripSide = 'Right' | 'Bottom' | 'Top';

const minTileHeight = 100;
const minTileWidths = { '16:9': 177, '4:3': 133 };
const defaultScrollbarWidth = 20;

function focusAreas(
  side: StripSide,
  width: number,
  height: number,
  percentage: number,
  separatorWidth: number,
): FocusAreas {
  const across = { x: 0, width };
  if (side === 'Right') {
    const focus = Math.floor((width * percentage) / 100);
    const strip = focus + separatorWidth;
    return {
      focus: { x: 0, y: 0, width: focus, height },
      separator: { x: focus, y: 0, width: separatorWidth, height },
      participantsArea: { x: strip, y: 0, width: width - strip, height },
    };
  }
  const focus = Math.floor((height * percentage) / 100);
  const strip = height - focus - separatorWidth;
  if (side === 'Bottom') {
    return {
      focus: { ...across, y: 0, height: focus },
      separator: { ...across, y: focus, height: separatorWidth },
      participantsArea: { ...across, y: focus + separatorWidth, height: strip },
    };
  }
  return {
    participantsArea: { ...across, y: 0, height: strip },
    separator: { ...across, y: strip, height: separatorWidth },
    focus: { ...across, y: strip + separatorWidth, height: focus },
  };
}

export const focusLayout =
  (side: StripSide) =>
  (request: VideoLayoutRequest): VideoLayoutResult => {
    const { availableWidth: width, availableHeight: height, participantIds } = request;
    const [first, second] = participantIds;
    if (!second) {
      return {
        width,
        height,
        participantFocused: request.focusParticipantId,
        rectByParticipantId: new Map(first ? [[first, { x: 0, y: 0, width, height }]] : []),
        participantsAreaSeparator: emptyRect,
        participantsArea: emptyRect,
      };
    }
    const { focusParticipantPercentage, focusSeparatorWidth, focusParticipantsHover } = request;
    const areas = focusAreas(side, width, height, focusParticipantPercentage, focusSeparatorWidth);
    const focus = focusParticipantsHover ? { x: 0, y: 0, width, height } : areas.focus;
    return {
      width,
      height,
      participantFocused: request.focusParticipantId,
      rectByParticipantId: placeParticipants(request, side, focus, areas.participantsArea),
      participantsAreaSeparator: areas.separator,
      participantsArea: areas.participantsArea,
    };
  };

const stripCount = ({ participantIds, duplicateFocusPerson }: VideoLayoutRequest) =>
  participantIds.length - (duplicateFocusPerson ? 0 : 1);

function placeParticipants(
  request: VideoLayoutRequest,
  side: StripSide,
  focus: Rect,
  strip: Rect,
): ReadonlyMap<string, Rect> {
  const { participantIds, focusParticipantId, duplicateFocusPerson } = request;
  const tiles = stripTiles(request, side, strip);
  const rects = new Map<string, Rect>();
  for (const id of participantIds) {
    const isFocused = id === focusParticipantId;
    if (isFocused) rects.set(id, focus);
    if (isFocused && !duplicateFocusPerson) continue;
    rects.set(isFocused ? duplicateKey(id) : id, tiles.next().value as Rect);
  }
  return rects;
}

/** The places in the strip, one after the other. */
function* stripTiles(request: VideoLayoutRequest, side: StripSide, strip: Rect): Generator<Rect> {
  const { gap, scrollbarWidth = defaultScrollbarWidth } = request;
  const count = stripCount(request);
  const { columns, rows } = stripGrid(request, side, strip, count);
  const scrolls = rows * minTileHeight + (rows - 1) * gap > strip.height;
  const width = Math.floor((scrolls ? strip.width - scrollbarWidth : strip.width) / columns);
  const height = scrolls ? minTileHeight : Math.floor((strip.height - (rows - 1) * gap) / rows);

  for (let index = 0; index < count; index++) {
    const row = Math.floor(index / columns);
    // The last row is centred, unless it is the only one.
    const missing = row > 0 && row >= rows - 1 ? Math.max(columns - (count - row * columns), 0) : 0;
    const start = 0.5 * missing * width + gap * Math.floor(missing / 2);
    yield { x: start + (index % columns) * (width + gap), y: row * (height + gap), width, height };
  }
}

/** Breaks the strip into further rows or columns as long as the pictures grow by it. */
function stripGrid(
  { gap, preferredAspectRatio }: VideoLayoutRequest,
  side: StripSide,
  strip: Rect,
  count: number,
): { columns: number; rows: number } {
  const isRow = side !== 'Right';
  const minWidth = minTileWidths[preferredAspectRatio];
  const gridOf = (lines: number) => {
    const perLine = Math.ceil(count / lines);
    return isRow ? { rows: lines, columns: perLine } : { columns: lines, rows: perLine };
  };
  const scale = ({ columns, rows }: { columns: number; rows: number }) =>
    Math.min(
      (strip.width - (columns - 1) * gap) / columns / minWidth,
      (strip.height - (rows - 1) * gap) / rows / minTileHeight,
    );
  let lines = 1;
  if (strip.width > 0 && strip.height > 0) {
    while (lines < count && scale(gridOf(lines + 1)) > scale(gridOf(lines))) lines++;
  }
  return gridOf(lines);
}

/** Beside the large picture as usual; above it, the strip is only as high as its pictures need. */
export function experimentalFocusLayout(wanted: VideoLayoutRequest): VideoLayoutResult {
  const focusParticipantId = wanted.focusParticipantId ?? wanted.participantIds[0];
  const request = { ...wanted, focusParticipantId };
  const result = focusLayout('Right')(request);
  const count = stripCount(request);
  if (!request.focusParticipantsHover || count <= 0) return result;

  const { focusParticipantPercentage: percentage, focusSeparatorWidth, gap, preferredAspectRatio } = request;
  const areas = focusAreas('Right', result.width, result.height, percentage, focusSeparatorWidth);
  const strip = areas.participantsArea;
  const tileHeight = Math.floor(strip.width * (preferredAspectRatio === '4:3' ? 3 / 4 : 9 / 16));
  if (count * tileHeight + (count - 1) * gap >= strip.height) return result;
  let y = 0;
  const rects = [...result.rectByParticipantId].map(([id, rect]): [string, Rect] => {
    if (id === focusParticipantId) return [id, rect];
    const tile = { ...rect, y, height: tileHeight };
    y += tileHeight + gap;
    return [id, tile];
  });
  return { ...result, rectByParticipantId: new Map(rects) };
}
