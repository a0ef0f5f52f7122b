import { EqualityHelper } from '#foundation/contract/equality';
import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { PicturePosition, Rect, RendererEvent } from '../bridge/web-rtc-bridge';
import { NativeMediaStreamTrack } from './media-stream-track';
import { webRtcBridge } from './native-object';

const log = getLogger('NativeVideoRenderer');
const registry = new Map<string, NativeVideoRenderer>();

/** How a picture looks; all of it can change while it is shown. */
export interface PictureLook {
  readonly zIndex: number;
  readonly objectFit: string;
  readonly opacity: number;
  readonly visible: boolean;
  readonly backgroundColor?: string;
  readonly borderColor?: string;
  readonly borderWidth: number;
  readonly paddingBox?: Rect;
  readonly dragLimits?: Rect;
}

const plainLook: PictureLook = { zIndex: 0, objectFit: 'cover', opacity: 1, visible: true, borderWidth: 0 };

export interface PictureDrag {
  readonly type: string;
  readonly x: number;
  readonly y: number;
}

export interface RendererOptions {
  readonly element: HTMLElement;
  readonly debugName: string;
  readonly look?: Partial<PictureLook>;
  readonly onPlaying: (playing: boolean) => void;
  readonly onAreaChange?: () => void;
  readonly onDrag?: (drag: PictureDrag) => void;
}

/** A picture that the phone lays over an element of the page, as the page itself can't show it. */
export class NativeVideoRenderer {
  readonly id = IdGenerator.createUuid();
  videoSize?: { readonly width: number; readonly height: number };

  private look: PictureLook;
  private local = false;
  private destroyed = false;
  private created = false;
  private trackId?: string;
  private lastPosition?: PicturePosition;
  private sending = false;
  private readonly gate = PromiseHelper.afterFirstPromise();
  private readonly queue = PromiseHelper.serialize(this.gate);
  private frame = 0;

  constructor(private readonly options: RendererOptions) {
    this.look = { ...plainLook, ...options.look };
    registry.set(this.id, this);
  }

  static processEvent(event: RendererEvent): void {
    registry.get(event.rendererId)?.processEvent(event);
  }

  setLook(changes: Partial<PictureLook>): void {
    this.look = { ...this.look, ...changes };
    this.updatePosition();
  }

  async changeTrack(track: unknown, local = this.local): Promise<void> {
    if (this.destroyed) return;
    if (track) NativeMediaStreamTrack.check(track, 'call me with a track that');
    const next = track as NativeMediaStreamTrack | undefined;
    if (local === this.local && next?.id === this.trackId) return;
    this.local = local;
    if (next?.id !== this.trackId) {
      this.trackId = next?.id;
      await (next ? this.showTrack(next) : this.showNothing());
    }
    this.updatePosition();
  }

  resetTrack = (): Promise<void> => this.changeTrack(undefined);

  async destroy(): Promise<void> {
    if (this.destroyed) return;
    this.destroyed = true;
    cancelAnimationFrame(this.frame);
    registry.delete(this.id);
    if (this.created) await this.queue.invoke(() => webRtcBridge().videoTrackRendererDestroy(this.id));
  }

  /** One at a time; of those that come meanwhile only the last one is sent. */
  async sendPosition(position: PicturePosition): Promise<void> {
    if (!this.created || EqualityHelper.equals(position, this.lastPosition)) return;
    this.lastPosition = position;
    if (this.sending) return;
    this.sending = true;
    log.d(`sending position for ${this.id}`, position)();
    try {
      await this.gate.invoke(() => webRtcBridge().videoTrackRendererPosition(this.id, position));
    } finally {
      this.sending = false;
      const latest = this.lastPosition;
      if (latest && !EqualityHelper.equals(latest, position)) {
        this.lastPosition = position;
        await this.sendPosition(latest);
      }
    }
  }

  processEvent(event: RendererEvent): void {
    const { onPlaying, onDrag } = this.options;
    switch (event.type) {
      case 'videoStop':
        this.videoSize = undefined;
        onPlaying(false);
        break;
      case 'videoResize':
        this.videoSize = event.videoSize;
        // The picture has another shape now, whatever its place is.
        this.lastPosition = undefined;
        this.updatePosition();
        onPlaying(true);
        break;
      case 'drag':
        onDrag?.({ type: event.dragType, ...event.dragPosition });
    }
  }

  private async showTrack(track: NativeMediaStreamTrack): Promise<void> {
    track.enabled = true;
    const { width, height } = track.getSettings();
    this.videoSize = width && height ? { width, height } : undefined;
    if (this.created) {
      await this.queue.invoke(() => webRtcBridge().videoTrackRendererSetTrack(this.id, track.id));
      return;
    }
    this.created = true;
    try {
      await this.gate.invokeFirst(() =>
        webRtcBridge().videoTrackRendererCreate(this.id, this.options.debugName, track.id),
      );
      this.follow();
    } catch (error) {
      log.reason('No picture on the phone', error)();
      this.created = false;
      await this.destroy();
    }
  }

  private async showNothing(): Promise<void> {
    this.videoSize = undefined;
    this.options.onPlaying(false);
    if (!this.created) return;
    await this.queue.invoke(() => webRtcBridge().videoTrackRendererSetTrack(this.id, undefined));
  }

  /** Nothing tells when an element moves, so its place is looked up with every frame that is drawn. */
  private follow(): void {
    if (this.destroyed) return;
    this.updatePosition();
    this.frame = requestAnimationFrame(() => this.follow());
  }

  private updatePosition(): void {
    const { element, onAreaChange } = this.options;
    if (!this.created || this.destroyed) return;
    const { x, y, width, height } = element.getBoundingClientRect();
    const hasPicture = !!this.trackId && width > 0 && height > 0;
    const visible = this.look.visible && hasPicture && !isCovered(element, { x, y, width, height });
    const position = { ...this.look, x, y, width, height, visible, mirror: this.local };
    if (!EqualityHelper.equals(position, this.lastPosition)) onAreaChange?.();
    this.sendPosition(position).catch((error) => log.reason('The place of a picture', error)());
  }
}

/** Of the width and the height; cards and panels are larger than what lies between. */
const probes = [0.05, 0.25, 0.5, 0.75, 0.95];

type Place = Pick<DOMRect, 'x' | 'y' | 'width' | 'height'>;

/** The phone's picture would lie over a menu or a card as well, and nobody could read that. */
function isCovered(element: HTMLElement, { x, y, width, height }: Place): boolean {
  // The pictures of the others lie beside it, or small above it.
  const call = element.closest('call-stage') ?? element.closest('.tile') ?? element;
  const covers = (top: Element | null) => !!top && !call.contains(top) && !top.contains(call);
  return probes.some((down) =>
    probes.some((along) => covers(document.elementFromPoint?.(x + width * along, y + height * down))),
  );
}
