import type { ChatClientService } from '#api/clients/functions';
import type { ChatUploadSlotResponse } from '#api/messages/chat-rooms';
import { ChatUploadSlotDeleteRequest, ChatUploadSlotRequest } from '#api/messages/chat-rooms';
import { EntityDisplay } from '#api/messages/data-access';
import type { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { uploadByShell } from '#features/phone-shell/shared/native-upload';
import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { TranslateService } from '#foundation/contract/texts';
import type { LogoutService } from '#host/contract/logout';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { NotificationService } from '#ui/frame/contract/notifications';
import {
  FileUploadService,
  type FinalUploadStatus,
  noUpload,
  type UploadOptions,
  type UploadProgress,
  type UploadSlot,
  type UploadSource,
  type UploadStatus,
} from '#ui/frame/contract/upload';
import { postFile, type RunningUpload } from './http-upload';
import { calculateProgress } from './progress';
import { contentOf, factsOf, filesOf } from './sources';

interface Surroundings {
  readonly client: Pick<ChatClientService, 'requestChatUploadSlot' | 'deleteChatUploadSlot'>;
  /** Where the server takes and gives files; nothing without a connection. */
  readonly filesUrl: () => string | undefined;
  readonly displays?: Pick<EntityDisplayService, 'update'>;
  readonly logout?: Pick<LogoutService, 'preventLogout'>;
  readonly texts: Pick<TranslateService, 'getTranslation'>;
  readonly notifications: Pick<NotificationService, 'publishWarn'>;
  readonly clock: Clock;
  readonly post?: typeof postFile;
  /** Sends what only the app of a phone can read. */
  readonly shell?: NativeIntegrationService;
}

interface Batch {
  readonly id: number;
  readonly slots: UploadSlot[];
  progress: UploadProgress;
}

interface UploadEntry extends UploadOptions {
  readonly id: number;
  readonly batch: Batch;
  readonly index: number;
  readonly file: UploadSource;
  cancelled?: boolean;
  unanswered?: number;
  slot?: ChatUploadSlotResponse;
  request?: RunningUpload;
}

const log = getLogger('FileUploadService');
const nextSlotMsecs = 100;
const maxErrors = 3;
/** Nobody has answered, or only what stands before the server. */
const noAnswer: ReadonlySet<number> = new Set([0, 502, 503, 504]);
const storedBelow = '/vxadata/chatUpload/';

/** Asks for one place at a time; the uploads themselves run side by side. */
export class FileUploadServiceImpl extends FileUploadService {
  private readonly batches = new Map<number, Batch>();
  private readonly queue: UploadEntry[] = [];
  private readonly current = new Map<number, UploadEntry>();
  private lastId: number;
  private requesting = false;
  private errorCount = 0;
  private allowLogout: Remover | undefined;

  constructor(private readonly around: Surroundings) {
    super();
    // An unsent message may hold files from before a restart.
    this.lastId = around.clock.now();
  }

  upload(
    files: UploadSource | Iterable<UploadSource> | FileList | undefined,
    options: UploadOptions = {},
  ): UploadProgress {
    const given = filesOf(files);
    if (!given.length) {
      if (!options.previous) options.onUploadProgress?.(noUpload);
      return options.previous ?? noUpload;
    }
    if (!this.around.filesUrl()) throw new Error('No base URL available for upload');
    const described = given.map((file) => ({ file, facts: factsOf(file) }));
    const running = this.batches.get(options.previous?.id ?? 0);
    const batch = running ?? { id: ++this.lastId, slots: [], progress: noUpload };
    this.batches.set(batch.id, batch);
    for (const { file, facts } of described) {
      const { name, mimeType, size } = facts;
      const id = ++this.lastId;
      const status: UploadStatus | undefined = size
        ? { state: 'InProgress', uploadId: id, name, mimeType, size, bytes: 0 }
        : undefined;
      const index = batch.slots.push({ entryId: id, fileName: name, mimeType, size, status }) - 1;
      this.queue.push({ ...options, id, batch, index, file });
    }
    this.checkPreventLogout();
    this.requestSlot();
    this.publish(batch, options);
    return batch.progress;
  }

  abortUploadId(entryId: number): void {
    const waiting = this.queue.findIndex(({ id }) => id === entryId);
    const [queued] = waiting < 0 ? [] : this.queue.splice(waiting, 1);
    const entry = queued ?? this.current.get(entryId);
    if (!entry) return;
    entry.cancelled = true;
    entry.request?.abort();
    if (entry.slot) this.release(entry.slot);
    this.finish(entry, { state: 'Cancelled', ...this.fileOf(entry) });
  }

  private requestSlot(): void {
    if (this.requesting) return;
    const entry = this.queue.shift();
    if (!entry) return;
    this.requesting = true;
    this.current.set(entry.id, entry);
    const { name: filename, mimeType: contentType, size } = this.fileOf(entry);
    this.around.client
      .requestChatUploadSlot(ChatUploadSlotRequest.of({ filename, size, contentType }))
      .then(
        (slot) => this.slotArrived(entry, slot),
        (error) => this.slotRefused(entry, error),
      )
      .finally(() =>
        this.around.clock.after(nextSlotMsecs, () => {
          this.requesting = false;
          this.requestSlot();
        }),
      );
  }

  private slotArrived(entry: UploadEntry, slot: ChatUploadSlotResponse): void {
    this.errorCount = 0;
    if (entry.cancelled) {
      this.release(slot);
      return;
    }
    entry.slot = slot;
    this.startUpload(entry, slot).catch((error) => this.fail(entry, `Exception ${error}`));
  }

  private slotRefused(entry: UploadEntry, error: unknown): void {
    if (entry.cancelled) return;
    log.reason('No slot received for a file', error)();
    this.errorCount++;
    if (this.errorCount <= maxErrors) {
      this.current.delete(entry.id);
      this.queue.unshift(entry);
      return;
    }
    log.w('Max error count surpassed, clearing queue now')();
    for (const failed of [entry, ...this.queue.splice(0)]) this.fail(failed, 'No slot');
  }

  private async startUpload(entry: UploadEntry, { uploadId, key }: ChatUploadSlotResponse): Promise<void> {
    const file = this.fileOf(entry);
    const query = new URLSearchParams({ id: uploadId ?? '', key: key ?? '' });
    log.i(`Uploading to slot ${uploadId}, key *****`)();
    const { filesUrl } = this.around;
    entry.request = this.send(entry, { url: `${filesUrl()}chatUpload?${query}`, uploadId, key }, (bytes) => {
      if (this.current.has(entry.id)) this.setStatus(entry, { ...file, state: 'InProgress', bytes });
    });
    const { status, statusText, text } = await entry.request.answer;
    if (!this.current.has(entry.id)) return;
    if (status === 200) this.uploadSuccess(entry, text, query);
    else if (noAnswer.has(status) && (entry.unanswered ?? 0) < maxErrors) this.sendAgain(entry);
    else this.refuse(entry, `HTTP Error ${status} ${statusText}`.trim(), text);
  }

  /** A new place is given as soon as there is a line. */
  private sendAgain(entry: UploadEntry): void {
    entry.unanswered = (entry.unanswered ?? 0) + 1;
    this.current.delete(entry.id);
    this.queue.unshift(entry);
    this.requestSlot();
  }

  private send(
    entry: UploadEntry,
    {
      url,
      uploadId = '',
      key = '',
    }: { readonly url: string; readonly uploadId?: string; readonly key?: string },
    onProgress: (bytes: number) => void,
  ): RunningUpload {
    const { name: fileName, mimeType, size } = this.fileOf(entry);
    const { post = postFile, shell } = this.around;
    if ('nativeUri' in entry.file && shell) {
      const { nativeUri } = entry.file;
      return uploadByShell(shell, { url, uploadId, key, fileName, mimeType, nativeUri, size }, onProgress);
    }
    const content = contentOf(entry.file, mimeType);
    if (!content) throw new Error('unknown file type');
    return post(url, content, fileName, onProgress);
  }

  private refuse(entry: UploadEntry, message: string, answer: string): void {
    const { name } = this.fileOf(entry);
    // Its name may tell more than an error report should.
    log.w(`File upload error: response ${message}`)();
    if (!/malicious file detected/i.test(answer)) {
      this.fail(entry, message);
      return;
    }
    const key = 'error.malicious-file-detected';
    this.around.notifications.publishWarn([{ key, args: [name] }, { key: `${key}.description` }]);
    this.fail(entry, this.around.texts.getTranslation(key, [name]));
  }

  private uploadSuccess(entry: UploadEntry, answer: string, query: URLSearchParams): void {
    const { documentId, name, mimeType, mimeDocumentId } = JSON.parse(answer);
    this.around.displays?.update([
      EntityDisplay.of({ id: documentId, type: 'Document', fullDisplay: name, mimeType }),
      EntityDisplay.of({ id: mimeDocumentId, type: 'MimeDocument', fullDisplay: name, mimeType }),
    ]);
    const stored = entry.slot?.downloadUrl ?? '';
    const path = stored.slice(stored.indexOf(storedBelow) + storedBelow.length).split('?', 1)[0];
    const getUrl = `${this.around.filesUrl()}chatUpload/${path}?${query}`;
    this.finish(entry, { state: 'Completed', ...this.fileOf(entry), getUrl, documentId, mimeDocumentId });
  }

  private fail(entry: UploadEntry, errorMessage: string): void {
    this.finish(entry, { state: 'Failed', ...this.fileOf(entry), errorMessage });
  }

  private finish(entry: UploadEntry, status: FinalUploadStatus): void {
    this.current.delete(entry.id);
    this.setStatus(entry, status);
    this.tell('onFileComplete', () => entry.onFileComplete?.(status));
    this.checkPreventLogout();
  }

  private fileOf({ batch, index, id: uploadId }: UploadEntry) {
    const { fileName: name, mimeType, size } = batch.slots[index]!;
    return { uploadId, name, mimeType, size };
  }

  private setStatus(entry: UploadEntry, status: UploadStatus): void {
    const { batch, index } = entry;
    const slot = batch.slots[index]!;
    // What has ended stays as it is.
    if (slot.status && slot.status.state !== 'InProgress') return;
    batch.slots[index] = { ...slot, status };
    this.publish(batch, entry);
  }

  private publish(batch: Batch, { onUploadProgress }: UploadOptions): void {
    batch.progress = calculateProgress(batch.id, batch.slots);
    if (batch.progress.complete) this.batches.delete(batch.id);
    this.tell('onUploadProgress', () => onUploadProgress?.(batch.progress));
  }

  /** Whoever asked for the upload may be gone by now; that must not stop the others. */
  private tell(name: string, callback: () => void): void {
    try {
      callback();
    } catch (error) {
      log.reason(`Failed to execute ${name} callback`, error)();
    }
  }

  private release({ uploadId, key }: ChatUploadSlotResponse): void {
    const request = ChatUploadSlotDeleteRequest.of({ uploadId, key });
    this.around.client.deleteChatUploadSlot(request).catch(() => {});
  }

  private checkPreventLogout(): void {
    const busy = this.current.size + this.queue.length > 0;
    if (busy) {
      const question = this.around.texts.getTranslation('logoutConfirmation.fileUpload');
      this.allowLogout ??= this.around.logout?.preventLogout(question);
    } else {
      this.allowLogout?.();
      this.allowLogout = undefined;
    }
  }
}
