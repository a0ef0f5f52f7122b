import type { ApiClientService } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import type { EntityDisplay } from '#api/messages/data-access';
import { CopyHelper } from '#foundation/copy';
import { fileAddress } from '#ui/widgets/file-address';

/** What a field can hold: objects that point to a document, or the ids of documents alone. */
export type AttachmentValue =
  | number
  | {
      readonly id?: number;
      readonly documentId?: number;
      readonly mimeDocumentId?: number;
      readonly active?: boolean;
      readonly index?: number;
    };

/** Announcements point to the file itself, everything else to a document. */
export const documentIdOf = (value: AttachmentValue): number =>
  typeof value === 'number' ? value : value.mimeDocumentId || value.documentId || 0;

/** Those without a place of their own stay where they are. */
export const inOrder = (values: readonly AttachmentValue[]): readonly AttachmentValue[] => {
  const placeOf = (value: AttachmentValue) => (typeof value === 'number' ? 0 : (value.index ?? 0));
  return values.toSorted((a, b) => placeOf(a) - placeOf(b));
};

export const withChange = (
  value: AttachmentValue,
  change: { readonly active?: boolean; readonly index?: number },
): AttachmentValue =>
  typeof value === 'number' ? value : Object.assign(CopyHelper.deepCopy(value) as object, change);

export type AttachmentType = 'Image' | 'Audio' | 'Video' | 'Other';

export interface AttachmentEntry {
  readonly value: AttachmentValue;
  readonly name: string;
  readonly kind: AttachmentType;
  readonly url?: string;
  readonly durationMs: number;
  /** Kept, but not played at the moment. */
  readonly isInactive: boolean;
}

export function attachmentTypeOf(mimeType: string | undefined): AttachmentType | undefined {
  if (!mimeType) return undefined;
  const [group] = mimeType.toLowerCase().split('/');
  return ({ image: 'Image', audio: 'Audio', video: 'Video' } as const)[group ?? ''] ?? 'Other';
}

type Urls = Pick<
  ApiClientService,
  'getAttachmentDownloadUrl' | 'getDocumentDownloadUrl' | 'getDocumentImageUrl'
>;

/** How a stored document is shown. What is not known yet is most likely a picture, unless the field takes other files. */
export function describeAttachment(
  value: AttachmentValue,
  display: Data<EntityDisplay> | undefined,
  api: Urls,
  usualKind: AttachmentType = 'Image',
): AttachmentEntry {
  const documentId = documentIdOf(value);
  const { id = 0, mimeDocumentId } = typeof value === 'number' ? {} : value;
  const mimeType = display?.mimeType;
  const kind = attachmentTypeOf(mimeType) ?? (mimeDocumentId ? 'Audio' : usualKind);
  const url = urlOf(id, documentId, kind, display, api);
  return {
    value,
    kind,
    name: display?.fullDisplay ?? [id, documentId].filter(Boolean).join(', '),
    durationMs: Number(display?.durationMs ?? 0),
    isInactive: typeof value === 'object' && value.active === false,
    url: url && fileAddress(url, mimeType),
  };
}

function urlOf(
  id: number,
  documentId: number,
  kind: AttachmentType,
  display: Data<EntityDisplay> | undefined,
  api: Urls,
) {
  const mimeType = display?.mimeType;
  if (documentId > 0 && display?.type === 'SoundFile')
    return api
      .getDocumentDownloadUrl(documentId, mimeType)
      .replace('documentImage.dat', 'soundFileDownload.wav')
      .replace('documentId', 'soundFileId');
  if (documentId > 0)
    return kind === 'Image'
      ? api.getDocumentImageUrl(documentId, mimeType)
      : api.getDocumentDownloadUrl(documentId, mimeType);
  return id > 0 ? api.getAttachmentDownloadUrl(id, mimeType, kind !== 'Image') : undefined;
}
