export interface UploadAnswer {
  readonly status: number;
  readonly statusText: string;
  readonly text: string;
}

export interface RunningUpload {
  readonly answer: Promise<UploadAnswer>;
  abort(): void;
}

/** Posts one file; `fetch` could not tell how far it is. */
export function postFile(
  url: string,
  content: Blob,
  name: string,
  onProgress: (bytes: number) => void,
): RunningUpload {
  const request = new XMLHttpRequest();
  const form = new FormData();
  form.append('thefile', content, name);
  const answer = new Promise<UploadAnswer>((resolve) => {
    request.upload.onprogress = ({ loaded }) => onProgress(loaded);
    request.onloadend = () => {
      const { status, statusText, responseText: text } = request;
      resolve({ status, statusText, text });
    };
  });
  request.open('POST', url);
  request.withCredentials = true;
  request.send(form);
  return { answer, abort: () => request.abort() };
}
