import type { MessageBox } from '#features/chat/contract/message-box';
import type { ChatOutbox } from '#features/chat/contract/outbox';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { UploadSource } from '#ui/frame/contract/upload';
import type { SharedFile, SharedMedia } from '../bridge/app-bridge';

const mostFiles = 5;
const boxTimeoutMsecs = 2000;
const log = getLogger('NativeIntegrationService');

/** Each file costs the phone a part of its memory. */
export function limited(shared: SharedMedia): SharedMedia {
  if (shared.files.length <= mostFiles) return shared;
  log.w('Large share of more than 5 files truncated')();
  return { ...shared, files: shared.files.slice(0, mostFiles) };
}

/** The shell brings files to the server by itself, as long as it keeps them. */
export function toUpload({ name, mimeType, size, uploadedUri, base64 = '' }: SharedFile): UploadSource {
  return uploadedUri ? { nativeUri: uploadedUri, name, mimeType, size } : { base64, name, mimeType };
}

interface Conversation {
  readonly box: Promise<MessageBox>;
  readonly outbox: Pick<ChatOutbox, 'add'>;
  readonly jid: string;
}

/** Files wait in the box below the conversation until the user sends them; a text alone goes at once. */
export async function shareInto({ box, outbox, jid }: Conversation, shared: SharedMedia): Promise<void> {
  const { files, room } = shared;
  const text = shared.text?.trim();
  const messageBox = await PromiseHelper.timeoutPromise(box, boxTimeoutMsecs, 'No message box to share into');
  if (files.length) {
    log.i(`Sharing ${files.length} files`)();
    if (text && files.some(({ uploadedUri }) => !uploadedUri)) messageBox.addText(text);
    messageBox.uploadTransferFiles(files.map(toUpload));
  } else if (text) {
    log.i('Sharing text content')();
    await outbox.add({ receiverUri: jid, groupChat: room, text });
  } else log.w('Sharing nothing')();
  messageBox.focus();
}
