export { AttachmentEditComponent } from '../attachments/attachment-edit.component';
export { type AttachmentValue, describeAttachment } from '../attachments/attachments';
