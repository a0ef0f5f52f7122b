/*
 * Offers Electron's debugger surface on top of a session that exists already, so attaching opens
 * no connection but starts passing the session's events on as 'message'. The session is fetched
 * anew for each use, through the function given to the constructor. Commands go through whether
 * attached or not.
 */
import { EventEmitter } from 'node:events';
import { createWriteStream } from 'node:fs';
import { finished } from 'node:stream/promises';
import type { Debugger } from 'electron';
import type { Session } from './debug-pipe';

type Surface = Pick<Debugger, 'attach' | 'detach' | 'isAttached' | 'sendCommand'>;

/** The page's debugging protocol for the host, over the session that we hold anyway. */
export class PageDebugger extends EventEmitter implements Surface {
  private attached = false;
  /**
   * Kept as a field because `off` must get the very function that `on` got.
   */
  private readonly forward = ({ method, params }: { method: string; params?: object }) =>
    this.emit('message', {}, method, params);

  constructor(private readonly session: () => Session) {
    super();
  }

  attach(): void {
    if (this.attached) throw new Error('Debugger is already attached to the target');
    this.attached = true;
    this.session().on('event', this.forward);
  }

  detach(): void {
    this.attached = false;
    this.session().off('event', this.forward);
  }

  isAttached(): boolean {
    return this.attached;
  }

  sendCommand(method: string, params?: object): Promise<unknown> {
    return this.session().send(method as 'Page.enable', params);
  }

  async writeHeapSnapshot(path: string): Promise<void> {
    const session = this.session();
    const file = createWriteStream(path);
    const write = ({ chunk }: { chunk: string }) => file.write(chunk);
    // Before the command, as the snapshot arrives in events while the command still runs.
    session.on('HeapProfiler.addHeapSnapshotChunk', write);
    try {
      await session.send('HeapProfiler.takeHeapSnapshot');
    } finally {
      session.off('HeapProfiler.addHeapSnapshotChunk', write);
      file.end();
    }
    // `end` merely asks for the rest to be written; this waits until it is, and rejects if the
    // file fails.
    await finished(file);
  }
}
