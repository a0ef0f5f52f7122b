import { chooseDesktopMedia } from '#features/webrtc/contract/screen-choice';
import type { LayoutManager } from '#ui/frame/contract/layout';

/** A picture of the screen or window that the user chooses; nothing when they choose none. */
export async function takeScreenshot(layout: Pick<LayoutManager, 'openPopup'>): Promise<Blob | undefined> {
  const capturer = globalThis.hostApi?.desktopCapturer;
  try {
    if (capturer) await chooseDesktopMedia({ capturer, layout, showWindow: async () => {} });
    const stream = await navigator.mediaDevices.getDisplayMedia({ video: true });
    try {
      return await pictureOf(stream);
    } finally {
      for (const track of stream.getTracks()) track.stop();
    }
  } catch (error) {
    if (error instanceof DOMException && ['AbortError', 'NotAllowedError'].includes(error.name))
      return undefined;
    throw error;
  }
}

async function pictureOf(stream: MediaStream): Promise<Blob | undefined> {
  const video = document.createElement('video');
  video.muted = true;
  video.srcObject = stream;
  await video.play();
  const canvas = document.createElement('canvas');
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  video.srcObject = null;
  return new Promise((resolve) => canvas.toBlob((picture) => resolve(picture ?? undefined), 'image/png'));
}
