import type { MediaTrackInfo } from '../contract/media';

/** The picture of nobody in particular, as if it came in over a call. */
export function silhouetteVideo(): MediaTrackInfo {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Nothing can be drawn here');
  const fill = (colour: string, draw: () => void) => {
    context.fillStyle = colour;
    context.beginPath();
    draw();
    context.fill();
  };
  fill('#2a3a42', () => context.rect(0, 0, 640, 360));
  fill('#8fa3ad', () => {
    context.ellipse(320, 140, 60, 75, 0, 0, 2 * Math.PI);
    context.ellipse(320, 370, 150, 130, 0, 0, 2 * Math.PI);
  });
  const stream = canvas.captureStream(1);
  const [track] = stream.getVideoTracks();
  return {
    local: false,
    kind: 'Video',
    trackId: track?.id ?? '',
    trackKind: 'video',
    direction: 'RecvOnly',
    track,
    stream,
  };
}
