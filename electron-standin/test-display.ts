import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable } from 'node:stream';

/** A screen of its own, with a window manager, for tests that open real windows. */
export class TestDisplay {
  /** As programs want it in the setting DISPLAY. */
  name = '';
  private readonly processes: ChildProcess[] = [];

  async start(): Promise<this> {
    // The X server looks for a free number itself and tells it on the extra handle.
    const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1000x24'], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    });
    this.processes.push(server);
    const [number] = await once(server.stdio[3] as Readable, 'data');
    this.name = `:${String(number).trim()}`;
    this.processes.push(spawn('openbox', { stdio: 'ignore', env: { ...process.env, DISPLAY: this.name } }));
    return this;
  }

  stop(): void {
    for (const process of this.processes.reverse()) process.kill();
  }
}
