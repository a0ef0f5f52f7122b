import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable } from 'node:stream';
import { promisify } from 'node:util';
import x11, { type Callback, type Display, type Input } from 'x11';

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

  /** As a hand does it, which takes a moment; the window there comes in front. */
  async click(x: number, y: number): Promise<void> {
    const { client, screen } = await promisify((done: Callback<Display>) =>
      x11.createClient({ display: this.name }, done),
    )();
    const { root } = screen[0]!;
    const mouse = await promisify((done: Callback<Input>) => client.require('xtest', done))();
    mouse.FakeInput(mouse.MotionNotify, 0, 0, root, Math.round(x), Math.round(y));
    mouse.FakeInput(mouse.ButtonPress, 1, 0, root, 0, 0);
    mouse.FakeInput(mouse.ButtonRelease, 1, 120, root, 0, 0);
    await promisify(client.close.bind(client))();
  }

  stop(): void {
    for (const process of this.processes.reverse()) process.kill();
  }
}
