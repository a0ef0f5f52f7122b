import { Component, computed, effect, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, map, of } from 'rxjs';
import { DeviceClientService, OutgoingFaxMessageClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { FieldErrors } from '#api/messages/data-access';
import { DeviceRequest } from '#api/messages/device-administration';
import { Fax } from '#api/messages/devices';
import { OutgoingFaxMessageSendRequest } from '#api/messages/outgoing-faxes';
import { ErrorDisplayComponent } from '#ui/forms/fields/error-display.component';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { type CompletedUpload, FileUploadService } from '#ui/frame/contract/upload';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SendFaxSettings } from '../contract/apps';

/** One number a line; empty lines are nothing. */
export const targetNumbersOf = (text: string): readonly string[] =>
  text.split(/\r\n|\r|\n/).flatMap((line) => line.trim() || []);

/** Sends a document to the fax machines of others. */
@Component({
  selector: 'send-fax',
  imports: [ErrorDisplayComponent, TranslatePipe],
  hostDirectives: [FileDropDirective],
  host: { class: 'stack', '[class.tab]': "app.area() === 'Center'" },
  templateUrl: './send-fax.component.html',
  styles: `
    :host { padding: 0 var(--space-4) var(--space-4); }
    /* Popups have a title above it. */
    :host(.tab) { padding-top: var(--space-4); }
    form { width: min(26rem, 100%); }
  `,
})
export class SendFaxAppComponent {
  protected readonly app = inject<AppRef<SendFaxSettings>>(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly client = new OutgoingFaxMessageClientService(this.api);
  private readonly uploads = inject(FileUploadService);
  private readonly notifications = inject(NotificationService);

  /** Why the devices are not known. */
  protected readonly failure = signal<unknown>(undefined);
  protected readonly devices = toSignal(this.observeDevices());
  private readonly chosenId = signal<number | undefined>(undefined);
  /** The user's choice, as long as there is such a device. */
  protected readonly device = computed(() => {
    const devices = this.devices() ?? [];
    return devices.find(({ id }) => id === this.chosenId()) ?? devices[0];
  });
  protected readonly numbers = signal(this.app.appSettings().targetNumber ?? '');
  protected readonly document = signal<CompletedUpload | undefined>(undefined);
  protected readonly busy = signal(false);
  protected readonly readyToSend = computed(
    () =>
      !this.busy() &&
      !!this.device() &&
      !!this.document()?.documentId &&
      !!targetNumbersOf(this.numbers()).length,
  );

  constructor() {
    inject(FileDropDirective).fileDrop.subscribe((files) => this.attach(files));
    this.app.setTitle('app.sendFax.title', undefined, 'icon-fax');
    this.app.setLayoutingPreferences({ sizes: [{ width: 350 }] });
    const given = this.numbers();
    effect(() => this.app.closeProhibited.set(!!this.document() || this.numbers() !== given));
  }

  protected choose(index: number): void {
    this.chosenId.set(this.devices()?.[index]?.id);
  }

  protected attach(files: FileList | null): void {
    const file = files?.[0];
    if (!file) return;
    this.busy.set(true);
    this.document.set(undefined);
    this.uploads.upload(file, {
      onFileComplete: (status) => {
        this.busy.set(false);
        if (status.state === 'Completed') this.document.set(status);
        else if (status.state === 'Failed') this.notifications.publishError(new Error(status.errorMessage));
      },
    });
  }

  protected async sendFax(event: Event): Promise<void> {
    event.preventDefault();
    if (!this.readyToSend()) return;
    this.busy.set(true);
    const targetNumbers = [...targetNumbersOf(this.numbers())];
    const request = { faxId: this.device()?.id, documentId: this.document()?.documentId, targetNumbers };
    try {
      const answer = await this.client.send(OutgoingFaxMessageSendRequest.of(request));
      if (answer instanceof FieldErrors) throw answer;
      this.notifications.publishInfo([{ key: 'app.sendFax.sent' }]);
      this.app.close();
    } catch (error) {
      this.notifications.publishError(error, { key: 'app.sendFax.title' });
    } finally {
      this.busy.set(false);
    }
  }

  private observeDevices() {
    const devices = new DeviceClientService(this.api);
    const request = DaoQueryRequest.of({ request: DeviceRequest.of({ mode: 'Fax', myDevices: true }) });
    return this.api
      .permanentSubscription(() => devices.observeQuery(request))
      .pipe(
        map(({ full = [] }) => full.filter((device) => device instanceof Fax)),
        catchError((error) => {
          this.failure.set(error);
          return of([]);
        }),
      );
  }
}
