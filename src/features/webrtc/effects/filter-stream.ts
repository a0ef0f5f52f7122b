import { RejectionReason } from '#foundation/contract/errors';
import { IntervalRegistry } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import type { VideoFilter } from '../contract/media';
import { cover, getBgImages } from './backgrounds';
import { type Composer, canvasComposer, createCanvas, type VideoPipeline } from './composer';
import { FrameRateCounter } from './frame-rate-counter';
import { createSegmenter, type Segmenter } from './segmenter';
import { webGlComposer } from './webgl-composer';

export interface FilteredStream {
  readonly stream: MediaStream;
  readonly frameRate: FrameRateCounter;
  /** Ends the filter, and leaves the camera to whoever opened it. */
  stop(): void;
}

const framerateCap = 30;
const longestRest = 1000;
const log = getLogger('VideoEffects');
let bestPipeline: Promise<VideoPipeline> | undefined;

/** Asked once, as the answer stays the same for as long as the window lives. */
function getBestVideoPipeline(): Promise<VideoPipeline> {
  bestPipeline ??= findPipeline();
  return bestPipeline;
}

async function findPipeline(): Promise<VideoPipeline> {
  if (createCanvas(1, 1).getContext('webgl')) return 'webgl';
  const { gpu } = navigator as { gpu?: { requestAdapter(): Promise<unknown> } };
  return (await gpu?.requestAdapter().catch(() => undefined)) ? 'webgpu' : 'cpu';
}

/** The camera's picture with another background. Nothing is to be seen before the background is hidden. */
export async function filterStream(
  camera: MediaStream,
  filter: VideoFilter,
  pipeline?: VideoPipeline,
): Promise<FilteredStream> {
  const {
    width = 640,
    height = 360,
    frameRate: rate = framerateCap,
  } = camera.getVideoTracks()[0]?.getSettings() ?? {};
  const framerate = Math.min(framerateCap, rate);
  const image = filter.type === 'virtualBG' ? (await getBgImages())[filter.value] : undefined;
  const settings = {
    width,
    height,
    // The same for every camera, however sharp its pictures are.
    blur: (filter.value * height) / 360,
    background: image && cover(image, width, height),
  };
  const compose = (pipeline ?? (await getBestVideoPipeline())) === 'webgl' ? webGlComposer : canvasComposer;
  const segmenter = await createSegmenter().catch((error) => {
    throw RejectionReason.from(error, { titleKey: 'error.media.background', hideReason: true });
  });
  const composer = compose(settings);

  const player = document.createElement('video');
  player.muted = true;
  player.srcObject = camera;
  void player.play();
  const stream = composer.canvas.captureStream(framerate);
  const frameRate = new FrameRateCounter();
  const next = nextFrame(player, segmenter, composer, createCanvas(width, height));

  let working = false;
  let restingUntil = 0;
  const timer = IntervalRegistry.createInterval('video filter', step, 1000 / framerate);
  async function step(): Promise<void> {
    const begin = performance.now();
    if (working || begin < restingUntil) return;
    working = true;
    try {
      if (await next()) frameRate.step();
      working = false;
      // On a slow computer, the picture stutters rather than the whole window; only the first one takes really long.
      const now = performance.now();
      restingUntil = now + Math.min(now - begin, longestRest);
    } catch (error) {
      log.reason('The background cannot be hidden', error)();
      end();
    }
  }
  /** As if the camera were gone, which is better than to show the room. */
  function end(): void {
    stop();
    for (const track of stream.getTracks()) track.dispatchEvent(new Event('ended'));
  }
  function stop(): void {
    IntervalRegistry.stopInterval(timer);
    for (const track of stream.getTracks()) track.stop();
    player.srcObject = null;
    composer.destroy();
  }
  for (const track of camera.getTracks()) track.addEventListener('ended', end);
  return { stream, frameRate, stop };
}

/** Draws whatever the camera has sent since the last time; false when there is nothing new. */
function nextFrame(
  player: HTMLVideoElement,
  segmenter: Segmenter,
  composer: Composer,
  still: HTMLCanvasElement,
) {
  const context = still.getContext('2d');
  let lastTime = -1;
  return async (): Promise<boolean> => {
    const { readyState, currentTime } = player;
    if (readyState < player.HAVE_CURRENT_DATA || currentTime === lastTime) return false;
    lastTime = currentTime;
    // People move on while the mask is made.
    context?.drawImage(player, 0, 0, still.width, still.height);
    const mask = await segmenter.segment(still);
    if (!mask || !player.srcObject) return false;
    composer.draw(still, mask);
    mask.close();
    return true;
  };
}
