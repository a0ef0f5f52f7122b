/** Files that the server stores. */
import { contents, date, entities, family, id, int64, list, Message, one, Text, text } from '../codec/fields';

/** The file itself; other entities refer to it. */
export class MimeDocument extends Message {
  static override className = 'MimeDocument';

  id = int64('id', 5);
  name = text('name', 6);
  created = date('created', 7);
}

export class Audio extends MimeDocument {
  static override className = 'Audio';
}

export class Image extends MimeDocument {
  static override className = 'Image';
}

export class Video extends MimeDocument {
  static override className = 'Video';
}

/** What people know a stored file by. */
export class Document extends Message {
  static override className = 'Document';

  id = int64('id', 2);
  referenceNumber = text('referenceNumber', 3);
  name = text('name', 4);
  mimeDocumentId = int64('mimeDocumentId', 5);
}

export class DocumentRow extends Message {
  static override className = 'DocumentRow';

  document = one(Document, 'document', 2);
  created = date('created', 3);
  mimeType = text('mimeType', 4);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

/** Narrows the list to what an upload field accepts. */
export class DocumentRequest extends Message {
  static override className = 'DocumentRequest';
  static override tag = { do: 'DocumentRequest' };

  mimeTypes = list(Text, 'mimeTypes', 2);
  extensions = list(Text, 'extensions', 3);
}

family(MimeDocument, { 2: Audio, 3: Image, 4: Video });

contents({ 900: DocumentRow, 901: DocumentRequest });

entities({ 925: MimeDocument, 926: Document });
