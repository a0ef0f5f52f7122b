import { experimentalFocusLayout, focusLayout } from './focus';
import { gridLayout, preferColumnsLayout } from './grid';
import type { MoveSeparator, Rect, VideoLayoutMethod, VideoLayoutRequest, VideoLayoutResult } from './layout';

export interface VideoLayoutCalculator {
  readonly calculateLayout: (request: VideoLayoutRequest) => VideoLayoutResult;
  readonly moveSeparator: MoveSeparator;
}

const isWithin = (value: number, start: number, end: number) => value >= start && value <= end;

const moveRight: MoveSeparator = ({ x, movementX }, area, separatorWidth) => {
  const at = (share: number) => area.x + share * area.width - separatorWidth / 2;
  return movementX && isWithin(x, at(0.5), at(0.9)) ? (movementX * 100) / area.width : undefined;
};

const moveBottom: MoveSeparator = ({ y, movementY }, area, separatorWidth) => {
  const at = (share: number) => area.y + share * area.height - separatorWidth / 2;
  return movementY && isWithin(y, at(0.5), at(0.9)) ? (movementY * 100) / area.height : undefined;
};

/** Here the focus grows on its way up. */
const moveTop: MoveSeparator = ({ y, movementY }, area, separatorWidth) => {
  const at = (share: number) => area.y + share * area.height + separatorWidth / 2;
  return movementY && isWithin(y, at(0.1), at(0.5)) ? (-movementY * 100) / area.height : undefined;
};

const fixed: MoveSeparator = () => undefined;

export const videoLayouts: Readonly<Record<VideoLayoutMethod, VideoLayoutCalculator>> = {
  Grid: { calculateLayout: gridLayout, moveSeparator: fixed },
  PreferColumns: { calculateLayout: preferColumnsLayout, moveSeparator: fixed },
  Focus: { calculateLayout: focusLayout('Right'), moveSeparator: moveRight },
  FocusParticipantsBottom: { calculateLayout: focusLayout('Bottom'), moveSeparator: moveBottom },
  FocusParticipantsTop: { calculateLayout: focusLayout('Top'), moveSeparator: moveTop },
  FocusExperimental: { calculateLayout: experimentalFocusLayout, moveSeparator: moveRight },
};

/** The place of a picture as the page takes it; one in the strip is moved there. */
export function tileStyle(rect: Rect | undefined, strip?: Rect): Readonly<Record<string, string>> {
  if (!rect) return {};
  const { x: left, y: top, width, height } = rect;
  const sizes = { width, height, left: left + (strip?.x ?? 0), top: top + (strip?.y ?? 0) };
  return Object.fromEntries(Object.entries(sizes).map(([name, value]) => [name, `${value}px`]));
}
