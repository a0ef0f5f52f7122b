import type { DownloadItem } from 'electron';
import { EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { DownloadAction, DownloadInfo, DownloadState } from '../contract/downloads';

type Item = Pick<
  DownloadItem,
  | 'getURL'
  | 'getFilename'
  | 'getReceivedBytes'
  | 'getTotalBytes'
  | 'isPaused'
  | 'canResume'
  | 'cancel'
  | 'pause'
  | 'resume'
  | 'on'
  | 'once'
>;

const ends: Readonly<Record<string, DownloadState>> = {
  completed: 'complete',
  cancelled: 'cancelled',
  interrupted: 'interrupted',
};

const log = getLogger('Downloads');

/** Files that the windows load. */
export class Downloads {
  readonly onDownloadInfo = new EventDispatcher<DownloadInfo>();
  private readonly items = new Map<string, Item>();
  private lastId = 0;

  onNewDownloadItem(item: Item): void {
    const id = String(++this.lastId);
    const tell = (state: DownloadState) =>
      this.onDownloadInfo.trigger({
        id,
        url: item.getURL(),
        filename: item.getFilename(),
        state,
        receivedBytes: item.getReceivedBytes(),
        totalBytes: item.getTotalBytes(),
      });
    this.items.set(id, item);
    tell('progressing');
    item.on('updated', (_event, state) => {
      if (state === 'interrupted') tell('interrupted');
      else tell(item.isPaused() ? 'paused' : 'progressing');
    });
    item.once('done', (_event, state) => {
      this.items.delete(id);
      log.i(`Download ${id}: ${state}`)();
      tell(ends[state] ?? 'fail');
    });
  }

  async downloadAction(id: string, action: DownloadAction): Promise<void> {
    const item = this.items.get(id);
    if (!item) throw new Error(`Unknown download item ${id}`);
    if (action === 'cancel') item.cancel();
    else if (action === 'pause') item.pause();
    else if (action !== 'resume') throw new Error(`Unknown download action ${action} for download ${id}`);
    else if (item.canResume()) item.resume();
    else throw new Error(`Can't resume download ${id}`);
  }
}
