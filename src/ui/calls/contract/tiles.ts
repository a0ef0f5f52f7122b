export { tileStyle, videoLayouts } from '../tiles/calculators';
export {
  duplicateKey,
  isSameRequest,
  type Rect,
  type VideoLayoutMethod,
  type VideoLayoutResult,
  videoLayoutRequest,
} from '../tiles/layout';
