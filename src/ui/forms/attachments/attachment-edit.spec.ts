import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { Person, PersonImage } from '#api/messages/contacts';
import { EntityDisplay } from '#api/messages/data-access';
import { SoundFile, SoundFileMimeDoc } from '#api/messages/sound-files';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { FileUploadService, noUpload, type UploadOptions } from '#ui/frame/contract/upload';
import { PendingInput } from '#ui/widgets/pending-input';
import { englishTexts } from '#ui/widgets/testing';
import { FieldTypes } from '../contract/field-types';
import { describeFields } from '../contract/fields';
import { FormState } from '../contract/form-state';
import { FormStateDirective } from '../fields/form-state.directive';
import { AttachmentEditComponent } from './attachment-edit.component';
import { describeAttachment } from './attachments';

const image = describeFields(PersonImage, {}, { documentId: FieldTypes.IntNull() });
const fields = describeFields(Person, {}, { personImages: FieldTypes.List(FieldTypes.InlineNotNull(image)) });

@Component({
  imports: [AttachmentEditComponent, FormStateDirective],
  template: `<form [cform]="form"><attachment-edit field="personImages" accept="image/*" label="Pictures" /></form>`,
})
class FormComponent {
  readonly form = new FormState<Person>({
    fields,
    objects: [Person.of({ personImages: [PersonImage.of({ id: 1, documentId: 7 })] })],
    editAllowed: true,
  });
}

@Component({
  imports: [AttachmentEditComponent, FormStateDirective],
  template: `<form [cform]="form()"><attachment-edit field="mimeDocuments" label="Recordings" /></form>`,
})
class RecordingsComponent {
  readonly form = input.required<FormState<SoundFile>>();
}

afterEach(() => TestBed.resetTestingModule());

it('takes files of the right kind, waits for them, and gives them up again', async () => {
  const running = { ...noUpload, uploadStatus: [{ entryId: 5, fileName: '', mimeType: '', size: 1 }] };
  const upload = vi.fn((_files: unknown, { onUploadProgress }: UploadOptions) => {
    onUploadProgress?.(running);
    return running;
  });
  const abortUploadId = vi.fn();
  const endUpload = async (state: 'Completed' | 'Failed') => {
    const { onFileComplete, onUploadProgress } = upload.mock.lastCall![1];
    const file = { uploadId: 1, name: 'b.png', mimeType: 'image/png', size: 1 };
    onUploadProgress?.({ ...noUpload, complete: true, errorFileCount: Number(state === 'Failed') });
    onFileComplete?.({ ...file, state, getUrl: '', documentId: 8, errorMessage: 'HTTP 500' } as const);
    await fixture.whenStable();
  };
  const displays = {
    get: (_: string, id: number) => ({ id, fullDisplay: `Picture ${id}`, mimeType: 'image/png' }),
  };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: FileUploadService, useValue: { upload, abortUploadId } },
      { provide: EntityDisplayService, useValue: displays },
      { provide: ApiClientService, useValue: { getDocumentImageUrl: (id: number) => `/image/${id}` } },
    ],
  });
  const fixture = TestBed.createComponent(FormComponent);
  document.body.append(fixture.nativeElement);
  const { form } = fixture.componentInstance;
  form.setMode('Modify');
  await fixture.whenStable();
  const pick = async (name: string, type: string) => {
    const files = [new File(['x'], name, { type })];
    fireEvent.change(screen.getByLabelText('Choose a file or drop it here'), { target: { files } });
    await fixture.whenStable();
  };
  const shown = () => screen.queryAllByRole('img').map((picture) => picture.getAttribute('src'));

  expect(shown()).toEqual(['/image/7']);
  await pick('notes.txt', 'text/plain');
  expect(upload).not.toHaveBeenCalled();
  screen.getByText('Files of this kind do not work here.');
  expect(form.check()).toBe(true);

  await pick('b.png', 'image/png');
  const pending = TestBed.inject(PendingInput);
  const saved = pending.settled();
  await endUpload('Failed');
  screen.getByText('“b.png” could not be uploaded.');
  expect(await saved).toBe(false);
  await pick('b.png', 'image/png');
  const savedNow = pending.settled();
  await endUpload('Completed');
  expect(await savedNow).toBe(true);
  expect(shown()).toEqual(['/image/7', '/image/8']);
  fireEvent.click(screen.getByRole('button', { name: 'Remove Picture 7' }));
  await fixture.whenStable();
  expect(form.changes().updateData.personImages).toMatchObject([{ id: 0, documentId: 8 }]);

  // Whoever gives up the changes gives up the files with them, whatever is shown by then.
  await pick('c.png', 'image/png');
  fixture.destroy();
  pending.giveUp();
  expect(abortUploadId).toHaveBeenCalledWith(5);
});

it('recordings can be switched off, and are played in their order', async () => {
  const recordings = describeFields(
    SoundFileMimeDoc,
    {},
    { mimeDocumentId: FieldTypes.IntNull(), active: FieldTypes.BooleanNotNull, index: FieldTypes.IntNull() },
  );
  const objects = [
    SoundFile.of({
      mimeDocuments: [
        SoundFileMimeDoc.of({ mimeDocumentId: 8, index: 1 }),
        SoundFileMimeDoc.of({ mimeDocumentId: 7, index: 0 }),
      ],
    }),
  ];
  const sounds = describeFields(
    SoundFile,
    {},
    { mimeDocuments: FieldTypes.List(FieldTypes.InlineNotNull(recordings)) },
  );
  const form = new FormState<SoundFile>({ fields: sounds, objects, editAllowed: true });
  form.setMode('Modify');
  const displays = {
    get: (_: string, id: number) => ({ id, fullDisplay: `Sound ${id}`, mimeType: 'text/plain' }),
  };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: FileUploadService, useValue: {} },
      { provide: EntityDisplayService, useValue: displays },
      { provide: ApiClientService, useValue: { getDocumentDownloadUrl: (id: number) => `/sound/${id}` } },
    ],
  });
  const fixture = TestBed.createComponent(RecordingsComponent);
  fixture.componentRef.setInput('form', form);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  fireEvent.click(screen.getByRole('switch', { name: 'Played Sound 8' }));
  await fixture.whenStable();
  fireEvent.click(screen.getByRole('button', { name: 'Move up Sound 8' }));
  const values = form
    .current()
    .mimeDocuments?.map((each) => [each?.mimeDocumentId, each?.active, each?.index]);
  expect(values).toEqual([
    [8, false, 0],
    [7, true, 1],
  ]);
});

it.each([
  ['image/png', 'https://phone.example/image/7'],
  ['image/svg+xml', 'https://phone.example/image/7?download=true'],
])('a picture of type %s leads to %s', (mimeType, url) => {
  const api = { getDocumentImageUrl: () => 'https://phone.example/image/7' } as unknown as ApiClientService;
  expect(describeAttachment(7, EntityDisplay.of({ id: 7, mimeType }), api).url).toBe(url);
});
