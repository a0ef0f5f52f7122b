/*
 * Sends stored files and takes uploads. sendFile wants a login and chooses where to look by the
 * name of the id parameter. The two functions for uploads want the id and key of a slot instead,
 * and no login. Whatever goes out passes through send, which settles the headers by the type of
 * the file.
 */
import type { SoundFile } from '#api/messages/sound-files';
import { isHarmlessFile } from '#foundation/format/file-kinds';
import type { StoredFile } from '../files/store';
import type { Server } from '../server';
import { text } from './answers';
import { findLogin } from './connection';

/** Stored files by the name of the parameter that holds their id, such as `documentImage.dat?documentId=7`. */
export function sendFile(server: Server, request: Request): Response {
  // Checked before any lookup, so without a login existing and unknown ids give the same answer.
  if (!findLogin(server, request.headers.get('cookie'))) return text('Log in first', 401);
  const query = new URL(request.url).searchParams;
  // The first parameter whose name ends in Id decides: `voiceBoxMessageId=12` gives that name and
  // the number 12. Others, such as download, are passed over.
  const [field = '', value] = [...query].find(([name]) => name.endsWith('Id')) ?? [];
  const id = Number(value);
  const isFiled = field === 'documentId' || field === 'attachmentId';
  // Documents and attachments are ids of the store itself, a sound file leads there through the
  // company's data, and any other name is left to the history.
  const file = isFiled
    ? server.files.get(id)
    : field === 'soundFileId'
      ? recordingOf(server, id)
      : server.history.fileOf(field, id);
  return send(file, query.get('download') === 'true');
}

function recordingOf({ company, files }: Server, soundFileId: number): StoredFile | undefined {
  const sound = company.get('SoundFile', soundFileId) as SoundFile | undefined;
  return files.get(sound?.mimeDocuments?.[0]?.mimeDocumentId ?? 0);
}

/** What was sent in a chat; whoever has its link may fetch it. */
export function sendUpload({ files }: Server, request: Request): Response {
  const query = new URL(request.url).searchParams;
  return send(files.findSlot(query.get('id'), query.get('key'))?.file, query.get('download') === 'true');
}

export async function takeUpload({ files }: Server, request: Request): Promise<Response> {
  const query = new URL(request.url).searchParams;
  const slot = files.findSlot(query.get('id'), query.get('key'));
  const file = (await request.formData()).get('thefile');
  // A form may hold plain text under this name, which arrives as a string and not as a File. That
  // and an unknown slot are answered alike.
  if (!slot || !(file instanceof File)) return text('There is no place for this file', 404);
  const { name, type: mimeType } = file;
  // A second upload to the same slot replaces the file that its link leads to.
  slot.file = files.add({ name, mimeType, content: new Uint8Array(await file.arrayBuffer()) });
  const { id } = slot.file;
  return Response.json({ documentId: id, mimeDocumentId: id, name, mimeType });
}

/** What could run something is never shown in place: there it would act with all rights of its reader. */
function send(file: StoredFile | undefined, download: boolean): Response {
  if (!file) return text('Not found', 404);
  const { name, mimeType, content } = file;
  // Shown in place just when the type counts as harmless and no download was asked for. An HTML
  // page is therefore sent as an attachment.
  const disposition = download || !isHarmlessFile(mimeType) ? 'attachment' : 'inline';
  // The name is percent-encoded as UTF-8, so umlauts and quotes cannot break the header. Without
  // nosniff a browser might settle on another type than the one judged above.
  return new Response(content, {
    headers: {
      'Content-Type': mimeType || 'application/octet-stream',
      'Content-Disposition': `${disposition}; filename*=UTF-8''${encodeURIComponent(name)}`,
      'X-Content-Type-Options': 'nosniff',
    },
  });
}
