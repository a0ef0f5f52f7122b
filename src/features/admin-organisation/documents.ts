import { DocumentRowClientService } from '#api/clients/entities';
import { DocumentClientService } from '#api/clients/organisation';
import { Document, DocumentRequest, DocumentRow, MimeDocument } from '#api/messages/documents';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique, usualLists } from '#ui/forms/contract/fields';
import { DocumentCellComponent } from './document-cell.component';

const documentFields = describeFields(
  Document,
  usualLists,
  {
    id: key,
    referenceNumber: unique(FieldTypes.StringNotNull(160), 'ApiDetails', 'ApiList'),
    name: FieldTypes.StringNotNull(160),
    mimeDocumentId: FieldTypes.LookupNull(MimeDocument),
  },
  { orderFields: ['description', 'id', 'keyword', 'mimeDocument.created', 'name', 'referenceNumber'] },
);

interface DocumentFilter {
  readonly mimeTypes?: string[];
  readonly extensions?: string[];
}

/** Files that the server keeps; other forms choose among them. */
export const documentScreen = entityScreen({
  entityName: 'Document',
  iconCssClass: 'icon-file',
  service: DocumentRowClientService,
  fields: describeFields(
    DocumentRow,
    usualLists,
    {
      document: FieldTypes.InlineNotNull(documentFields),
      created: FieldTypes.DateTimeNotNull,
      mimeType: field(FieldTypes.StringNull(), 'ApiList'),
    },
    { orderFields: documentFields.orderFields },
  ),
  details: { service: DocumentClientService, fields: documentFields },
  columns: [
    'document.name',
    { field: 'mimeType', cell: DocumentCellComponent, labelKey: 'document.preview', orderField: false },
    { field: 'document.referenceNumber', onlyInTable: true },
    { field: 'created', orderField: 'mimeDocument.created', onlyInTable: true },
  ],
  filter: {} as DocumentFilter,
  request: (filter) => DocumentRequest.of(filter),
  form: [{ fields: ['name', 'referenceNumber', 'mimeDocumentId'] }],
});
