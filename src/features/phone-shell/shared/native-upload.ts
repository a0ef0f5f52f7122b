import type { NativeIntegrationService, ShellUpload } from '../contract/native-integration';

export interface ShellUploadAnswer {
  readonly status: number;
  readonly statusText: string;
  readonly text: string;
}

/** The same address may come back with another order of its parts, or in the shell's own scheme. */
const pathOf = (url: string) => {
  const { pathname, searchParams } = new URL(url, 'https://upload.invalid');
  return `${pathname}?${[...searchParams].map((pair) => pair.join('=')).sort()}`;
};

/** Has the shell bring a file to the server that only it can read; what it reports looks like the server's answer. */
export function uploadByShell(
  shell: Pick<NativeIntegrationService, 'startFileUpload' | 'onUploadProgress' | 'onUploadFinished'>,
  upload: ShellUpload,
  onProgress: (bytes: number) => void,
): { readonly answer: Promise<ShellUploadAnswer>; abort(): void } {
  const isMeant = ({ url }: { readonly url?: string }) => !!url && pathOf(url) === pathOf(upload.url);
  const { promise: answer, resolve } = Promise.withResolvers<ShellUploadAnswer>();
  const removers = [
    shell.onUploadProgress.on((event) => isMeant(event) && onProgress(event.uploadedBytes)),
    shell.onUploadFinished.on((event) => {
      if (!isMeant(event)) return;
      const { success, response = '', error = '' } = event;
      end();
      resolve({ status: success ? 200 : 0, statusText: error, text: response });
    }),
  ];
  const end = () => {
    for (const remove of removers) remove();
  };
  shell.startFileUpload(upload);
  // The shell sends it to the end, and nobody asks for it any more.
  return { answer, abort: end };
}
