import { randomUUID } from 'node:crypto';

export interface StoredFile {
  readonly id: number;
  readonly name: string;
  readonly mimeType: string;
  readonly content: Uint8Array<ArrayBuffer>;
}

/** A place that somebody may upload one file to, and fetch it from; the key is all the proof needed. */
export interface Slot {
  readonly uploadId: string;
  readonly key: string;
  file?: StoredFile;
}

/** Whoever wants the file adds its slot's id and key. */
export const downloadUrl = (serverUrl: string, name: string) =>
  `${serverUrl}vxadata/chatUpload/${encodeURIComponent(name)}`;

/** Everything that people have sent or that the company has filed. */
export class FileStore {
  private readonly files = new Map<number, StoredFile>();
  private readonly slots = new Map<string, Slot>();

  add(file: Omit<StoredFile, 'id'>): StoredFile {
    const stored = { ...file, id: this.files.size + 1 };
    this.files.set(stored.id, stored);
    return stored;
  }

  get(id: number): StoredFile | undefined {
    return this.files.get(id);
  }

  openSlot(): Slot {
    const slot = { uploadId: randomUUID(), key: randomUUID() };
    this.slots.set(slot.uploadId, slot);
    return slot;
  }

  findSlot(uploadId: string | null | undefined, key: string | null | undefined): Slot | undefined {
    const slot = this.slots.get(uploadId ?? '');
    return slot?.key === key ? slot : undefined;
  }

  closeSlot({ uploadId }: Slot): void {
    this.slots.delete(uploadId);
  }
}
