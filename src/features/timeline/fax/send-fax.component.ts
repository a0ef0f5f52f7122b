import { Component, computed, effect, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { DeviceClientService, OutgoingFaxMessageClientService } from '#api/clients/entities';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { FieldErrors } from '#api/messages/data-access';
import { DeviceRequest } from '#api/messages/device-administration';
import { Fax } from '#api/messages/devices';
import { OutgoingFaxMessageSendRequest } from '#api/messages/outgoing-faxes';
import { injectFailedLater } from '#features/people/shared/failed-later';
import { RejectionReason } from '#foundation/contract/errors';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { ErrorDisplayComponent } from '#ui/forms/fields/error-display.component';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { type CompletedUpload, FileUploadService } from '#ui/frame/contract/upload';
import { injectRequest } from '#ui/frame/shared/request';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SendFaxSettings } from '../contract/apps';

/** One number a line; empty lines are nothing. */
export const targetNumbersOf = (text: string): readonly string[] =>
  text.split(/\r\n|\r|\n/).flatMap((line) => PhonenumberHelper.readNumber(line).trim() || []);

/** Sends a document to the fax machines of others. */
@Component({
  selector: 'send-fax',
  imports: [ErrorDisplayComponent, TranslatePipe],
  hostDirectives: [FileDropDirective],
  host: { class: 'stack', '[class.alone]': "app.area() === 'Center'" },
  templateUrl: './send-fax.component.html',
  styles: `
    :host { padding: 0 var(--space-4) var(--space-4); }
    /* Popups have a title above it. */
    :host(.alone) { padding-top: var(--space-4); }
    form { width: min(26rem, 100%); }
    form.stack > error-display { margin: 0; }
  `,
})
export class SendFaxAppComponent {
  protected readonly app = inject<AppRef<SendFaxSettings>>(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly client = new OutgoingFaxMessageClientService(this.api);
  private readonly uploads = inject(FileUploadService);
  private readonly notifications = inject(NotificationService);
  private readonly failedLater = injectFailedLater();

  /** Why the devices are not known yet. */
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
  protected readonly request = injectRequest();
  private readonly pending = inject(PendingInput);
  protected readonly busy = computed(() => this.request.running() || this.pending.waits());
  /** Why the fax was not taken. */
  protected readonly refusal = signal<unknown>(undefined);
  protected readonly readyToSend = computed(
    () =>
      !this.request.running() &&
      !!this.device() &&
      (this.pending.waits() || !!this.document()?.documentId) &&
      !!targetNumbersOf(this.numbers()).length,
  );

  constructor() {
    inject(FileDropDirective).fileDrop.subscribe((files) => this.attach(files));
    this.app.setTitle('app.sendFax.title', undefined, 'icon-fax');
    this.app.setLayoutingPreferences({ sizes: [{ width: 350 }] });
    const given = this.numbers();
    effect(() =>
      this.app.closeProhibited.set(this.request.running() || !!this.document() || this.numbers() !== given),
    );
  }

  protected choose(index: number): void {
    this.chosenId.set(this.devices()?.[index]?.id);
  }

  protected attach(files: FileList | null): void {
    const file = files?.[0];
    if (!file || this.busy()) return;
    this.refusal.set(undefined);
    this.document.set(undefined);
    const done = this.pending.waitFor(() => {});
    this.uploads.upload(file, {
      onFileComplete: (status) => {
        if (status.state === 'Completed') this.document.set(status);
        else if (status.state === 'Failed') {
          const shown = { titleKey: 'attachment.failed', titleArgs: file.name, hideReason: true };
          this.refusal.set(RejectionReason.from(status.errorMessage, shown));
        }
        done(status.state === 'Completed');
      },
    });
  }

  protected async sendFax(event: Event): Promise<void> {
    event.preventDefault();
    if (!this.readyToSend() || !(await this.pending.settled()) || !this.readyToSend()) return;
    this.refusal.set(undefined);
    const targetNumbers = [...targetNumbersOf(this.numbers())];
    const fax = { faxId: this.device()?.id, documentId: this.document()?.documentId, targetNumbers };
    const sent = await this.request.run(
      async () => {
        const answer = await this.client.send(OutgoingFaxMessageSendRequest.of(fax));
        if (answer instanceof FieldErrors) throw answer;
      },
      (reason) => {
        this.refusal.set(reason);
        this.failedLater(reason, { key: 'app.sendFax.title' });
      },
    );
    if (!sent) return;
    this.notifications.publishInfo([{ key: 'app.sendFax.sent' }]);
    this.app.close();
  }

  private observeDevices() {
    const devices = new DeviceClientService(this.api);
    const request = DaoQueryRequest.of({ request: DeviceRequest.of({ mode: 'Fax', myDevices: true }) });
    return this.api
      .permanentSubscription(() => devices.observeQuery(request))
      .pipe(
        map(({ full = [] }) => full.filter((device) => device instanceof Fax)),
        askAgain((error) => this.failure.set(error)),
      );
  }
}
