/*
 * Keeps the latest state of one download and turns the browser's progress reports into Electron's
 * events. Whoever receives those reports passes them to `progressed`, whose answer tells when no
 * more are due. Cancelling is left to the function given to the constructor, and the state changes
 * only with the next report.
 */
import { EventEmitter } from 'node:events';
import type { DownloadItem as ElectronDownloadItem } from 'electron';

type Surface = Pick<
  ElectronDownloadItem,
  | 'getURL'
  | 'getFilename'
  | 'getReceivedBytes'
  | 'getTotalBytes'
  | 'getState'
  | 'isPaused'
  | 'canResume'
  | 'cancel'
  | 'pause'
  | 'resume'
>;

type State = ReturnType<ElectronDownloadItem['getState']>;

/** As the browser tells it. */
export interface DownloadProgress {
  readonly receivedBytes: number;
  readonly totalBytes: number;
  readonly state: 'inProgress' | 'completed' | 'canceled';
}

/** A file that a page loads; the debugging protocol can end it, but not make it wait. */
export class DownloadItem extends EventEmitter implements Surface {
  private state: State = 'progressing';
  private received = 0;
  private total = 0;

  constructor(
    private readonly url: string,
    private readonly filename: string,
    readonly cancel: () => void,
  ) {
    super();
  }

  getURL = () => this.url;
  getFilename = () => this.filename;
  getReceivedBytes = () => this.received;
  getTotalBytes = () => this.total;
  getState = () => this.state;
  isPaused = () => false;
  canResume = () => false;
  pause(): void {}
  resume(): void {}

  /** Answers whether that was the last news. */
  progressed({ receivedBytes, totalBytes, state }: DownloadProgress): boolean {
    // Stored before the events, so that a listener that asks the getters sees the new numbers.
    this.received = receivedBytes;
    this.total = totalBytes;
    if (state === 'inProgress') {
      this.emit('updated', {}, 'progressing');
      return false;
    }
    // The browser spells it 'canceled', Electron 'cancelled'. Set before 'done', so `getState`
    // agrees with the event.
    this.state = state === 'completed' ? 'completed' : 'cancelled';
    this.emit('done', {}, this.state);
    return true;
  }
}
