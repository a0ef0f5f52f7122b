import type { ShellClipboard } from '#features/phone-shell/shared/clipboard';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { UploadSource } from '#ui/frame/contract/upload';

const log = getLogger('MessageBox');

export interface Pasted {
  readonly files?: readonly UploadSource[];
  readonly text: string;
}

export function pastedFrom(data: DataTransfer): Pasted {
  // An office program offers its text as a picture too.
  const isText = !data.files.length || [...data.items].some(({ type }) => type === 'text/rtf');
  if (!isText) return { files: [...data.files], text: '' };
  return { text: data.getData('text/plain').replaceAll('\r\n', '\n') };
}

/** What the page was given may be empty or only a sign that there is a picture: the shell has the rest. */
export async function pastedInPhone({ files, text }: Pasted, shell: ShellClipboard): Promise<Pasted> {
  try {
    if (files) {
      const base64 = await shell.clipboardReadImage();
      if (EqualityHelper.isValidDataURL(base64)) return { files: [{ base64 }], text: '' };
      log.e('Did not receive a valid DataUrl')();
    } else return { text: text.trim() ? text : await shell.clipboardReadText() };
  } catch (error) {
    log.d('The clipboard of the phone cannot be read', error)();
  }
  return { text: '' };
}
