import { booleanAttribute, Component, computed, inject, input, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { EntityId } from '#api/messages/envelope';
import { ArrayHelper } from '#foundation/arrays';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { FileUploadService, type UploadProgress } from '#ui/frame/contract/upload';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { PendingInput } from '#ui/widgets/pending-input';
import { SoundPlayerComponent } from '#ui/widgets/sound-player';
import { TranslatePipe } from '#ui/widgets/translate';
import { CollectionFieldType } from '../contract/field-types';
import { inlineTypeOf } from '../contract/fields';
import { EntitySearchComponent } from '../fields/entity-search.component';
import { FormFieldBase } from '../fields/form-field';
import { FieldNotesComponent, LabelComponent } from '../fields/parts';
import { FeedbackDisplayComponent } from '../shared/feedback-display.component';
import { isEmptyValue } from '../state/values';
import {
  type AttachmentEntry,
  type AttachmentValue,
  attachmentTypeOf,
  describeAttachment,
  documentIdOf,
  inOrder,
  withChange,
} from './attachments';
import { FileFilter } from './file-filter';

const log = getLogger('AttachmentEdit');

/** Documents of an entity: dropped here, picked, or chosen among those that the server has already. */
@Component({
  selector: 'attachment-edit',
  imports: [
    EntitySearchComponent,
    FeedbackDisplayComponent,
    LabelComponent,
    FieldNotesComponent,
    FileDropDirective,
    SoundPlayerComponent,
    TranslatePipe,
  ],
  templateUrl: './attachment-edit.component.html',
  styleUrl: './attachment-edit.component.css',
})
export class AttachmentEditComponent extends FormFieldBase<AttachmentValue | readonly AttachmentValue[]> {
  /** The kind of what the ids belong to. */
  readonly attachmentClass = input<'Document' | 'SoundFile'>('Document');
  readonly singleAttachment = input(false, { transform: booleanAttribute });
  /** As of a file field: ".pdf, image/*". */
  readonly accept = input('');
  readonly hideSearchContainer = input(false, { transform: booleanAttribute });

  private readonly api = inject(ApiClientService);
  private readonly displays = inject(EntityDisplayService, { optional: true });
  private readonly uploads = inject(FileUploadService);
  private readonly registry = inject(TypeRegistryService, { optional: true });

  protected readonly upload = signal<UploadProgress | undefined>(undefined);
  /** What has become of the last file. The value is as good as before, so nothing is kept from being saved. */
  protected readonly problem = signal<string | undefined>(undefined);
  private readonly isList = computed(
    () => this.type() instanceof CollectionFieldType || Array.isArray(this.current()),
  );
  protected readonly isSingle = computed(() => this.singleAttachment() || !this.isList());
  private readonly values = computed((): readonly AttachmentValue[] => {
    const value = this.current();
    const all = [value ?? []].flat() as readonly AttachmentValue[];
    return inOrder(all.filter((each) => !isEmptyValue(each) && each !== 0));
  });
  private readonly inline = computed(() => {
    const type = this.type();
    return type && inlineTypeOf(type)?.type;
  });
  private readonly has = (name: string) => {
    const inline = this.inline();
    return !!inline && name in new inline();
  };
  /** Which id of an uploaded file the entity keeps. */
  private readonly idField = computed(() => (this.has('mimeDocumentId') ? 'mimeDocumentId' : 'documentId'));
  /** Recordings can rest without being lost, and are played in their order. */
  protected readonly canSwitch = computed(() => this.has('active'));
  protected readonly canSort = computed(() => this.has('index'));
  protected readonly entries = computed(() => {
    const type = this.idField() === 'documentId' ? this.attachmentClass() : 'MimeDocument';
    return this.values().map((value) =>
      describeAttachment(
        value,
        this.displays?.get(type, documentIdOf(value)),
        this.api,
        attachmentTypeOf(this.accept()),
      ),
    );
  });
  protected readonly documentFilter = computed(() =>
    this.attachmentClass() === 'Document' ? FileFilter.toDocumentFilter(this.accept()) : undefined,
  );
  protected readonly canAdd = computed(() => this.editing() && !this.isDisabled() && !this.upload());
  protected readonly canSearch = computed(
    () =>
      this.canAdd() &&
      !this.hideSearchContainer() &&
      this.idField() === 'documentId' &&
      !!this.registry?.getEntity(this.attachmentClass())?.lookup,
  );

  protected take(files: FileList | null | undefined): void {
    if (!files?.length || !this.canAdd()) return;
    const fits = [...files].every((file) => FileFilter.isFileFilterMatch(file, this.accept()));
    this.problem.set(fits ? undefined : this.texts.getTranslation('error.invalidFormat'));
    if (fits) this.executeFileUpload(files);
  }

  private executeFileUpload(files: FileList): void {
    try {
      this.uploads.upload(files, {
        onUploadProgress: (progress) => this.follow(progress),
        onFileComplete: (status) => {
          if (status.state === 'Completed') this.add(status[this.idField()]);
          if (status.state === 'Failed') this.failed(status.name);
        },
      });
    } catch (error) {
      log.reason('Upload a file', error)();
      this.failed(files[0]?.name);
    }
  }

  private readonly pending = inject(PendingInput);
  private release?: (isDone: boolean) => void;
  /** Whoever saves waits for the files, even while another page of the form is shown. */
  private follow(progress: UploadProgress): void {
    this.upload.set(progress.complete ? undefined : progress);
    if (!progress.complete) this.release ??= this.pending.waitFor(() => this.abort());
    else {
      this.release?.(!progress.errorFileCount && !progress.cancelledFilesCount);
      this.release = undefined;
    }
  }

  private failed(name: string | undefined): void {
    this.problem.set(this.texts.getTranslation('attachment.failed', name));
  }

  protected add(documentId: EntityId | undefined): void {
    if (!documentId) return;
    const id = Number(documentId);
    const inline = this.inline();
    const value: AttachmentValue = inline ? Object.assign(new inline(), { id: 0, [this.idField()]: id }) : id;
    if (this.isSingle()) this.setValue(this.isList() ? [value] : value);
    else this.arrange([...this.values(), value]);
  }

  protected setActive({ value }: AttachmentEntry, active: boolean): void {
    this.setValue(this.values().map((each) => (each === value ? withChange(each, { active }) : each)));
  }

  protected moveUp(at: number): void {
    this.arrange(ArrayHelper.move([...this.values()], at, -1));
  }

  private arrange(values: readonly AttachmentValue[]): void {
    this.setValue(this.canSort() ? values.map((value, index) => withChange(value, { index })) : values);
  }

  protected remove({ value }: AttachmentEntry): void {
    this.setValue(this.isList() ? this.values().filter((other) => other !== value) : undefined);
  }

  protected abort(): void {
    for (const { entryId } of this.upload()?.uploadStatus ?? []) this.uploads.abortUploadId(entryId);
  }
}
