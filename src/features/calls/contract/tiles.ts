export { tileStyle, videoLayouts } from '../tiles/calculators';
export { isSameRequest, type VideoLayoutMethod, videoLayoutRequest } from '../tiles/layout';
