import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';

/** Finds the people in a picture. */
export interface Segmenter {
  /** A picture of the same shape, opaque where somebody is and transparent elsewhere. */
  segment(frame: HTMLCanvasElement): Promise<ImageBitmap | undefined>;
}

type Package = typeof import('@mediapipe/selfie_segmentation');

const models = 'assets/base/general/ai-models';
const log = getLogger('BackgroundSegmenter');
let shared: Promise<Segmenter> | undefined;

/** One for the window, loaded when somebody first hides the background: it weighs six megabytes. */
export function createSegmenter(): Promise<Segmenter> {
  shared ??= load().catch((error) => {
    shared = undefined;
    throw error;
  });
  return shared;
}

async function load(): Promise<Segmenter> {
  // The package is an old kind of module, of which bundlers make a default export.
  const module: Package & { readonly default?: Package } = await import('@mediapipe/selfie_segmentation');
  const { SelfieSegmentation } = module.default ?? module;
  const runner = new SelfieSegmentation({ locateFile: (file) => `${models}/${file}` });
  // The smaller of its two models, made for wide pictures.
  runner.setOptions({ modelSelection: 1 });
  let mask: ImageBitmap | undefined;
  runner.onResults(({ segmentationMask }) => {
    mask = segmentationMask as ImageBitmap;
  });
  await runner.initialize();
  log.i('The model is ready')();

  const oneByOne = PromiseHelper.serialize();
  return {
    segment: (frame) =>
      oneByOne.invoke(async () => {
        mask = undefined;
        await runner.send({ image: frame });
        return mask;
      }),
  };
}
