import type { Worker } from 'tesseract.js';
import { systemClock } from '#foundation/clock';

/** Later pictures begin at once; then the memory is worth more. */
const keptMsecs = 30_000;

let reader: Promise<Worker> | undefined;
let stopTimer = () => {};
let onProgress = (_percent: number) => {};

export interface OcrResult {
  readonly text: string;
  /** In percent. */
  readonly confidence: number;
}

/** Reads German and English words in a picture, on this computer. */
export async function textInImage(image: Blob, progress: (percent: number) => void): Promise<OcrResult> {
  stopTimer();
  onProgress = progress;
  reader ??= start();
  try {
    const { data } = await (await reader).recognize(image);
    return { text: data.text.trim(), confidence: Math.max(0, data.confidence) };
  } catch (error) {
    await end();
    throw error;
  } finally {
    stopTimer = systemClock.after(keptMsecs, () => void end());
  }
}

async function start(): Promise<Worker> {
  const { default: recognition } = await import('tesseract.js');
  const folder = new URL('assets/base/general/text-recognition/', document.baseURI).href;
  return new Promise((resolve, reject) => {
    const started = recognition.createWorker('deu', recognition.OEM.LSTM_ONLY, {
      workerPath: `${folder}worker.min.js`,
      corePath: `${folder}tesseract-core-simd-lstm.wasm.js`,
      langPath: folder,
      // The page runs nothing but its own files.
      workerBlobURL: false,
      logger: ({ progress, status }) => {
        if (status === 'recognizing text') onProgress(Math.round(progress * 100));
      },
      // Some failures are told only here.
      errorHandler: reject,
    });
    started.then(resolve, reject);
  });
}

async function end(): Promise<void> {
  const ended = reader;
  reader = undefined;
  await (await ended?.catch(() => undefined))?.terminate();
}
