import { Document, type DocumentRow, MimeDocument } from '#api/messages/documents';
import type { Entity, EntityStore } from '../entities/store';
import { createPdf, createSpeech } from '../files/samples';
import type { FileStore } from '../files/store';

/** Clients read its name from the store. */
export function addFile(
  store: EntityStore,
  files: FileStore,
  file: Parameters<FileStore['add']>[0],
  created: Date,
): number {
  const { id } = files.add(file);
  store.put('MimeDocument', MimeDocument.of({ id, name: file.name, created }));
  return id;
}

/** What the company has filed for everybody. */
export function addDocuments(store: EntityStore, files: FileStore, created: Date): void {
  const filed = [
    { name: 'Preisliste.pdf', mimeType: 'application/pdf', content: createPdf('Preisliste') },
    { name: 'Werbeansage.wav', mimeType: 'audio/wav', content: createSpeech(3000) },
  ];
  for (const [i, file] of filed.entries()) {
    const id = addFile(store, files, file, created);
    store.put(
      'Document',
      Document.of({
        id: 1071 + i,
        referenceNumber: `D-${1071 + i}`,
        name: file.name.replace(/\..*/, ''),
        mimeDocumentId: id,
      }),
    );
  }
}

const mimeTypes: Readonly<Record<string, string>> = { pdf: 'application/pdf', wav: 'audio/wav' };

export function describeFile(document: Entity, store: EntityStore): Partial<DocumentRow> {
  const file = store.get('MimeDocument', (document as Document).mimeDocumentId) as MimeDocument | undefined;
  return { created: file?.created, mimeType: mimeTypes[file?.name?.split('.').at(-1) ?? ''] };
}
