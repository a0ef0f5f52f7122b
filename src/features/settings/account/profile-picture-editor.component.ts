import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import { Person, PersonImage } from '#api/messages/contacts';
import { UserResponse } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { injectFailedLater } from '#features/people/shared/failed-later';
import { hasCamera, openCamera } from '#features/webrtc/shared/camera';
import { getLogger } from '#foundation/contract/logging';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { ButtonInfo } from '#ui/forms/contract/button-info';
import { AccordionHeader } from '#ui/forms/shared/accordion-header.component';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { FileUploadService } from '#ui/frame/contract/upload';
import { injectRequest } from '#ui/frame/shared/request';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { TranslatePipe } from '#ui/widgets/translate';
import { fit, unmoved } from './picture';

const log = getLogger('ProfilePicture');

/** The user's picture: from a file or the camera, moved into its square. */
@Component({
  selector: 'user-profile-picture-editor',
  imports: [AccordionHeader, FileDropDirective, AvatarComponent, TranslatePipe],
  templateUrl: './profile-picture-editor.component.html',
  styleUrl: './profile-picture-editor.component.css',
})
export class ProfilePictureEditorComponent {
  private readonly app = inject(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly failedLater = injectFailedLater();
  private readonly uploads = inject(FileUploadService);
  protected readonly user = dataEventToSignal(inject(LoginService).user);

  protected readonly mode = signal<'View' | 'Capture' | 'Edit'>('View');
  protected readonly request = injectRequest();
  private readonly starting = injectRequest();
  protected readonly problem = signal<string | undefined>(undefined);
  protected readonly hasCamera = signal(false);
  protected readonly asksToRemove = signal(false);

  private readonly canvas = viewChild<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly video = viewChild<ElementRef<HTMLVideoElement>>('video');
  private readonly picture = signal<(CanvasImageSource & { width: number; height: number }) | undefined>(
    undefined,
  );
  protected readonly fitting = signal(unmoved);
  private readonly file = viewChild.required<ElementRef<HTMLInputElement>>('file');
  private stream?: MediaStream;
  private over = false;

  protected readonly buttons = computed((): readonly ButtonInfo[] => {
    const remove: ButtonInfo = {
      labelKey: 'settings.picture.remove',
      icon: 'icon-delete',
      onClick: () => void this.remove(),
      processing: this.request.running,
      buttonStyle: 'Red',
    };
    if (this.mode() === 'Capture')
      return [{ labelKey: 'settings.picture.capture', icon: 'icon-video', onClick: () => this.capture() }];
    if (this.mode() === 'Edit') {
      const use = { labelKey: 'settings.picture.use', icon: 'icon-check', onClick: () => void this.store() };
      return [{ ...use, processing: this.request.running, buttonStyle: 'Blue' }];
    }
    if (this.asksToRemove()) return [remove];
    const choose = () => this.file().nativeElement.click();
    const camera = () => void this.starting.run(() => this.startCamera());
    return [
      { labelKey: 'settings.picture.file', icon: 'icon-attach', onClick: choose },
      ...(this.hasCamera()
        ? [
            {
              labelKey: 'settings.picture.camera',
              icon: 'icon-video',
              onClick: camera,
              processing: this.starting.running,
            },
          ]
        : []),
      remove,
    ];
  });
  protected readonly backAction = computed(() => {
    if (this.mode() !== 'View') return () => this.back();
    return this.asksToRemove() ? () => this.asksToRemove.set(false) : undefined;
  });

  constructor() {
    this.app.setTitle('settings.picture.change', undefined, 'icon-person');
    this.app.setLayoutingPreferences({ sizes: [{ width: 320 }] });
    void this.findCamera();
    effect(() => this.app.closeProhibited.set(this.mode() === 'Edit' || this.request.running()));
    effect(() => {
      const [canvas, picture] = [this.canvas()?.nativeElement, this.picture()];
      if (canvas && picture) draw(canvas, picture, this.fitting());
    });
    effect(() => {
      const video = this.video()?.nativeElement;
      if (video && this.stream) video.srcObject = this.stream;
    });
    effect(() => {
      this.mode();
      this.app.recalcPopupSize();
    });
    inject(DestroyRef).onDestroy(() => {
      this.over = true;
      this.stopCamera();
    });
  }

  protected async take(file: File | undefined): Promise<void> {
    if (!file) return;
    try {
      this.edit(await createImageBitmap(file));
    } catch (error) {
      log.reason('Read a picture', error)();
      this.problem.set('settings.picture.unreadable');
    }
  }

  private async startCamera(): Promise<void> {
    this.problem.set(undefined);
    const side = { ideal: 1024 };
    this.stream = await openCamera({ width: side, height: side, facingMode: 'user' });
    // The popup was closed while the browser asked.
    if (this.over) this.stopCamera();
    else if (this.stream) this.mode.set('Capture');
    else this.problem.set('settings.picture.noCamera');
  }

  /** As in a mirror, which is how people know themselves. */
  protected capture(): void {
    const video = this.video()?.nativeElement;
    if (!video?.videoWidth) return;
    const frame = new OffscreenCanvas(video.videoWidth, video.videoHeight);
    const context = frame.getContext('2d');
    context?.scale(-1, 1);
    context?.drawImage(video, -video.videoWidth, 0);
    this.stopCamera();
    this.edit(frame.transferToImageBitmap());
  }

  protected back(): void {
    this.stopCamera();
    this.picture.set(undefined);
    this.mode.set('View');
  }

  protected zoom(zoom: number): void {
    this.fitting.update((fitting) => ({ ...fitting, zoom }));
  }

  protected move({ buttons, movementX, movementY }: PointerEvent): void {
    const canvas = this.canvas()?.nativeElement;
    if (!buttons || !canvas?.clientWidth) return;
    const factor = canvas.width / canvas.clientWidth;
    this.fitting.update(({ zoom, x, y }) => ({ zoom, x: x + movementX * factor, y: y + movementY * factor }));
  }

  protected nudge(event: KeyboardEvent): void {
    const step = { ArrowLeft: [-8, 0], ArrowRight: [8, 0], ArrowUp: [0, -8], ArrowDown: [0, 8] }[event.key];
    if (!step) return;
    event.preventDefault();
    this.fitting.update(({ zoom, x, y }) => ({ zoom, x: x + step[0]!, y: y + step[1]! }));
  }

  protected async store(): Promise<void> {
    const canvas = this.canvas()?.nativeElement;
    if (!canvas) return;
    this.problem.set(undefined);
    await this.request.run(async () => {
      const data = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
      if (!data) throw new Error('The picture could not be written');
      const name = `Avatar ${new Date().toISOString()}.png`;
      const documentId = await this.upload(new File([data], name, { type: data.type }));
      await this.save([PersonImage.of({ documentId })]);
    }, this.tell);
  }

  protected async remove(): Promise<void> {
    if (!this.asksToRemove()) {
      this.asksToRemove.set(true);
      return;
    }
    await this.request.run(() => this.save([]), this.tell);
  }

  private readonly tell = (error: unknown) => {
    this.problem.set('settings.picture.failed');
    this.failedLater(error, { key: 'settings.picture.failed' });
  };

  private edit(picture: ImageBitmap): void {
    this.problem.set(undefined);
    this.fitting.set(unmoved);
    this.picture.set(picture);
    this.mode.set('Edit');
  }

  private upload(file: File): Promise<number> {
    return new Promise((resolve, reject) => {
      this.uploads.upload(file, {
        onUploadProgress: () => {},
        onFileComplete: (status) =>
          status.state === 'Completed' && status.documentId
            ? resolve(Number(status.documentId))
            : reject(status),
      });
    });
  }

  private async save(personImages: PersonImage[]): Promise<void> {
    const { userId = 0 } = untracked(this.user) ?? {};
    const answer = await new UserClientService(this.api).update(
      DaoUpdateRequest.of({
        requestType: 'Update',
        ids: [userId],
        updateFields: ['person.personImages'],
        updateData: UserResponse.of({ user: new User(), person: Person.of({ personImages }) }),
      }),
    );
    if (!answer.success) throw answer;
    this.app.close();
  }

  private async findCamera(): Promise<void> {
    // There, pictures of the camera can only be shown, not taken.
    if (MobileNativeHelper.mobileNative) return;
    this.hasCamera.set(await hasCamera());
  }

  private stopCamera(): void {
    for (const track of this.stream?.getTracks() ?? []) track.stop();
    this.stream = undefined;
  }
}

function draw(
  canvas: HTMLCanvasElement,
  picture: CanvasImageSource & { width: number; height: number },
  fitting = unmoved,
): void {
  const { side, x, y, width, height } = fit(picture.width, picture.height, fitting);
  canvas.width = side;
  canvas.height = side;
  canvas.getContext('2d')?.drawImage(picture, x, y, width, height);
}
