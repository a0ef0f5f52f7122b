export { AttachmentEditComponent } from '../attachments/attachment-edit.component';
export type { AttachmentValue } from '../attachments/attachments';
