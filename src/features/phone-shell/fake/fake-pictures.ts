import { EventDispatcher } from '#foundation/contract/events';
import type { PicturePosition, RendererEvent } from '../bridge/web-rtc-bridge';
import type { FakeTracks } from './fake-tracks';

const { MediaStream } = globalThis;

/** Lays videos over the page, where a phone lays its own views. */
export class FakePictures {
  readonly onEvent = new EventDispatcher<RendererEvent>();
  private readonly videos = new Map<string, HTMLVideoElement>();

  constructor(private readonly tracks: FakeTracks) {}

  create = async (rendererId: string, _debugName: string, trackId: string): Promise<void> => {
    const video = document.createElement('video');
    Object.assign(video, { muted: true, autoplay: true, playsInline: true });
    Object.assign(video.style, { position: 'fixed', pointerEvents: 'none' });
    video.onresize = () => {
      const videoSize = { width: video.videoWidth, height: video.videoHeight };
      this.onEvent.trigger({ rendererId, type: 'videoResize', videoSize });
    };
    this.videos.set(rendererId, video);
    document.body.append(video);
    await this.setTrack(rendererId, trackId);
  };

  setTrack = async (rendererId: string, trackId: string | undefined): Promise<void> => {
    const track = this.tracks.get(trackId);
    this.videos.get(rendererId)!.srcObject = track ? new MediaStream([track]) : null;
    if (!track) this.onEvent.trigger({ rendererId, type: 'videoStop' });
  };

  place = async (rendererId: string, position: PicturePosition): Promise<void> => {
    const { x, y, width, height, visible, mirror, zIndex, objectFit, opacity } = position;
    Object.assign(this.videos.get(rendererId)!.style, {
      left: `${x}px`,
      top: `${y}px`,
      width: `${width}px`,
      height: `${height}px`,
      objectFit,
      visibility: visible ? 'visible' : 'hidden',
      scale: mirror ? '-1 1' : 'none',
      zIndex: `${10_000 + zIndex}`,
      opacity: `${opacity}`,
    });
  };

  destroy = async (rendererId: string): Promise<void> => {
    this.videos.get(rendererId)?.remove();
    this.videos.delete(rendererId);
  };
}
