import { getLogger } from '#foundation/contract/logging';
import { downloadBlob } from '#ui/frame/shared/download';

const log = getLogger('TestRecording');

/** For developers who want to hear what the far end was sent; the result ends it and offers the file. */
export function startLocalRecord(track: MediaStreamTrack): () => void {
  const chunks: Blob[] = [];
  const recorder = new MediaRecorder(new MediaStream([track]));
  recorder.ondataavailable = ({ data }) => chunks.push(data);
  recorder.onerror = (event) => log.reason('Recording', (event as ErrorEvent).error)();
  recorder.onstop = () => void downloadBlob(new Blob(chunks), `call-${Date.now()}.webm`);
  recorder.start();
  return () => {
    if (recorder.state !== 'inactive') recorder.stop();
  };
}
