import { Component, type OnDestroy, output, signal } from '@angular/core';
import { hasCamera, openCamera } from '#features/webrtc/shared/camera';
import { type Clock, systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { environment } from '#foundation/environment';
import { BoolEditComponent } from '#ui/forms/fields/bool-edit.component';
import { NumberEditComponent } from '#ui/forms/fields/number-edit.component';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { prepareForReading } from './prepare-image';
import { textInImage } from './text-in-image';

const log = getLogger('ImageScan');
const betweenFramesMsecs = 1000;
/** A film goes on, so it can wait for a sharp picture. */
const filmConfidence = 50;

/** Finds text in a picture, or in front of the camera. */
@Component({
  selector: 'image-scan',
  imports: [BoolEditComponent, NumberEditComponent, TranslatePipe],
  templateUrl: './image-scan.component.html',
  styles: `
    :host { display: grid; gap: var(--space-3); }
    video, img { max-width: 100%; max-height: 20rem; border-radius: var(--radius-m); }
  `,
})
export class ImageScanComponent implements OnDestroy {
  readonly onResult = output<string>();

  private readonly clock: Clock = systemClock;
  /** The camera and what can be done to pictures are still being tried out. */
  protected readonly isDeveloper = !environment.production;
  protected readonly hasCamera = signal(false);

  /** In percent, while a picture is being read. */
  protected readonly progress = signal<number | undefined>(undefined);
  protected readonly problem = signal<string | undefined>(undefined);
  protected readonly starting = injectRequest();
  protected readonly film = signal<MediaStream | undefined>(undefined);
  protected readonly prepares = signal<boolean | undefined>(false);
  protected readonly blur = signal<number | undefined>(1);
  protected readonly contrast = signal<number | undefined>(500);
  protected readonly preview = signal<string | undefined>(undefined);
  private picture?: Blob;
  private stopTimer = () => {};
  private over = false;

  constructor() {
    if (this.isDeveloper) void hasCamera().then((found) => this.hasCamera.set(found));
  }

  ngOnDestroy(): void {
    this.over = true;
    this.endFilm();
    this.show(undefined);
  }

  protected async read(picture = this.picture, confidence = 0): Promise<void> {
    if (!picture || this.progress() !== undefined) return;
    this.picture = picture;
    this.problem.set(undefined);
    this.progress.set(0);
    try {
      const look = { blur: this.blur() ?? 0, contrast: this.contrast() ?? 100 };
      const prepared = this.prepares() ? await prepareForReading(picture, look) : picture;
      if (this.isDeveloper) this.show(prepared);
      const found = await textInImage(prepared, (percent) => this.progress.set(percent));
      if (this.over) return;
      if (found.text && found.confidence >= confidence) this.onResult.emit(found.text);
      else if (!confidence) this.problem.set('app.vcard-scanner.noText');
    } catch (error) {
      log.reason('Image to text', error)();
      this.problem.set('app.vcard-scanner.noText');
    } finally {
      this.progress.set(undefined);
    }
  }

  /** Nobody sees a second film, which would go on for ever. */
  protected startFilm = () => this.starting.run(() => this.openFilm());

  private async openFilm(): Promise<void> {
    this.problem.set(undefined);
    const film = await openCamera({ facingMode: 'environment', width: { ideal: 1920 } });
    if (!film) this.problem.set('app.vcard-scanner.noCamera');
    this.film.set(film);
    // Closed while the browser asked.
    if (this.over) this.endFilm();
  }

  protected endFilm(): void {
    this.stopTimer();
    for (const track of this.film()?.getTracks() ?? []) track.stop();
    this.film.set(undefined);
  }

  /** One picture after the other, for as long as the camera runs. */
  protected async readFilm(video: HTMLVideoElement): Promise<void> {
    const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    await this.read(await canvas.convertToBlob({ type: 'image/jpeg' }), filmConfidence);
    if (this.film()) this.stopTimer = this.clock.after(betweenFramesMsecs, () => void this.readFilm(video));
  }

  private show(picture: Blob | undefined): void {
    const before = this.preview();
    if (before) URL.revokeObjectURL(before);
    this.preview.set(picture && URL.createObjectURL(picture));
  }
}
