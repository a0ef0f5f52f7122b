import { desktopCapturer, type IpcMainInvokeEvent, ipcMain, session } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { CaptureOptions, DesktopCapturerSource } from '#foundation/contract/windows';
import { captureSourcesChannel, chosenSourceChannel } from './page-channels';

const log = getLogger('ScreenCapture');

/** Shows our own pages what can be shared, and lets each capture what its user has chosen there, once. */
export function serveScreenCapture(isOwnPage: (url: string) => boolean): void {
  const chosen = new Map<number, string>();
  const handle = (channel: string, answer: (event: IpcMainInvokeEvent, argument: never) => unknown) =>
    ipcMain.handle(channel, (event, argument) => {
      const { senderFrame } = event;
      if (senderFrame && !senderFrame.parent && isOwnPage(senderFrame.url))
        return answer(event, argument as never);
      throw new Error('This page may not see the screen');
    });
  handle(captureSourcesChannel, (_event, options: CaptureOptions) => captureSources(options));
  handle(chosenSourceChannel, ({ senderFrame }, id: string) => {
    chosen.set(senderFrame!.frameTreeNodeId, id);
  });

  session.defaultSession.setDisplayMediaRequestHandler(async ({ frame, audioRequested }, answer) => {
    const key = frame?.frameTreeNodeId ?? 0;
    const id = chosen.get(key);
    chosen.delete(key);
    const sources = id ? await desktopCapturer.getSources({ types: ['screen', 'window'] }) : [];
    const video = sources.find((source) => source.id === id);
    try {
      // Only Windows lets programs hear what the others play.
      const audio = audioRequested && process.platform === 'win32' ? 'loopback' : undefined;
      answer(video ? { video, audio } : {});
    } catch (error) {
      log.i('The page gets no picture of the screen', error)();
    }
  });
}

async function captureSources(options: CaptureOptions): Promise<DesktopCapturerSource[]> {
  const sources = await desktopCapturer.getSources(options);
  return sources.map(({ id, display_id, name, appIcon, thumbnail }) => ({
    id,
    display_id,
    name,
    appIconUrl: appIcon?.toDataURL(),
    thumbnailUrl: thumbnail.toDataURL(),
  }));
}
