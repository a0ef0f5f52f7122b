export { filterStream, getBestVideoPipeline } from '../effects/filter-stream';
