import type { UploadSource } from '#ui/frame/contract/upload';

export interface FileFacts {
  readonly name: string;
  readonly mimeType: string;
  readonly size: number;
}

const unknownType = 'application/octet-stream';

/** Several files, one, or none at all. */
export function filesOf(files: UploadSource | Iterable<UploadSource> | FileList | undefined): UploadSource[] {
  if (!files) return [];
  return Symbol.iterator in files
    ? [...(files as Iterable<UploadSource>)].filter(Boolean)
    : [files as UploadSource];
}

export function factsOf(file: UploadSource): FileFacts {
  if (file instanceof File) return { name: file.name, mimeType: file.type || unknownType, size: file.size };
  if (file instanceof Blob)
    return { name: nameFor(file.type), mimeType: file.type || unknownType, size: file.size };
  if ('nativeUri' in file) {
    const { name, mimeType, size } = file;
    return { name, mimeType, size };
  }
  if ('blob' in file) {
    const mimeType = file.blob.type || file.mimeType || unknownType;
    return { name: nameFor(mimeType, file.name), mimeType, size: file.blob.size };
  }
  if ('base64' in file) {
    const mimeType = file.mimeType || typeOfDataUrl(file.base64) || unknownType;
    return { name: nameFor(mimeType, file.name), mimeType, size: file.base64.length };
  }
  throw new Error('Unknown file');
}

/** The content to send; nothing for a file that only the phone's shell can read. */
export function contentOf(file: UploadSource, mimeType: string): Blob | undefined {
  if (file instanceof Blob) return file;
  if ('blob' in file) return file.blob;
  if (!('base64' in file)) return undefined;
  const [, base64 = file.base64] = /^data:[^,]*;base64,(.*)$/s.exec(file.base64) ?? [];
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  return new Blob([bytes], { type: mimeType });
}

const typeOfDataUrl = (url: string) => /^data:([^;,]+)/.exec(url)?.[1];

const endings: Readonly<Record<string, string>> = {
  'text/plain': 'txt',
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'audio/mpeg': 'mp3',
};

function nameFor(mimeType: string, name = 'file'): string {
  if (/\.\w+$/.test(name)) return name;
  const type = mimeType.split(';', 1)[0]!.trim();
  const ending = endings[type] ?? (type === unknownType ? '' : type.split('/')[1]);
  return ending ? `${name}.${ending}` : name;
}
