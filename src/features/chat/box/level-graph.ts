import { VoiceRecording } from './voice-recording';

/** For so many there is room. */
export const maxBars = 30;
const barDistance = 5;

/** Draws the last levels, the newest at the right; between two samples the bars glide to the left. */
export function drawLevels(
  canvas: HTMLCanvasElement,
  samples: readonly number[],
  sinceLastMsecs: number,
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const { width, height } = canvas;
  context.clearRect(0, 0, width, height);
  context.strokeStyle = getComputedStyle(canvas).color;
  context.lineWidth = 2;
  context.lineCap = 'round';
  const { sampleMsecs } = VoiceRecording;
  const shift = (Math.min(sampleMsecs, sinceLastMsecs) / sampleMsecs) * barDistance;
  for (const [index, sample] of samples.entries()) {
    const x = barDistance * (index + maxBars - samples.length) - shift;
    const half = (sample * 18 + 2) / 2;
    context.beginPath();
    context.moveTo(x, height / 2 - half);
    context.lineTo(x, height / 2 + half);
    context.stroke();
  }
}
