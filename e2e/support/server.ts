import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Readable } from 'node:stream';
import type { APIRequestContext } from 'playwright-core';
import type { Commands } from '#practice-server/control/commands';

export interface User {
  readonly name: string;
  readonly password: string;
}

/** What the practice server can be told to do; see its list of commands. */
export type Control = {
  readonly [Name in keyof Commands]: (
    ...options: object extends Parameters<Commands[Name]>[0]
      ? [options?: Parameters<Commands[Name]>[0]]
      : [options: Parameters<Commands[Name]>[0]]
  ) => Promise<ReturnType<Commands[Name]>>;
};

/** Another server to test against, whose users are named beside it: `SERVER=http://… USERS=anna:secret,bert:secret`. */
const { SERVER, USERS } = process.env;

/** Whatever needs the control port, or knows the sample company, leaves foreign servers alone. */
export const ownServer = !SERVER;

/** Every answer of the practice server comes so many milliseconds late. */
const { DELAY = '0' } = process.env;

const samples = 'anna:secret,jonas:secret,lena:secret,david:secret';

/**
 * People who need nothing but their passwords. Another server may have only two of them, which is enough for the tests that
 * it can stand.
 */
export const users = (USERS ?? samples).split(',').map((pair): User => {
  const [name = '', password = ''] = pair.split(':');
  return { name, password };
}) as [User, User, User, User];

/**
 * The same for all files of a worker, so that windows know the pages. Systems give higher ones away while a server is
 * switched off, even to those who look for it.
 */
const port = 10_000 + 2 * (process.pid % 10_000);

/** The practice server as a process of its own. */
export class TestServer {
  private url = '';
  private controlUrl = '';
  private process?: ChildProcess;
  private readonly folder = mkdtempSync(join(tmpdir(), 'practice-'));

  /** Where people log in. */
  get address(): string {
    return SERVER ?? this.url;
  }

  /** Our pages, which lead to another server if there is one to test. */
  pageUrl(path = ''): string {
    return this.url + path + (SERVER ? `#apiBaseUrl=${SERVER}` : '');
  }

  readonly control = new Proxy({} as Control, {
    get:
      (_, name: string) =>
      (options: object = {}) =>
        this.command(name, options),
  });

  async start(): Promise<this> {
    const ports = [`--port=${port}`, `--control-port=${port + 1}`, `--delay=${DELAY}`];
    const files = ['--pages=dist/ui', `--logins=${join(this.folder, 'logins.json')}`];
    const child = spawn('node', ['dist/practice-server/main.js', ...files, ...ports], {
      // The last one ends it with this process: a server that is left behind would keep the whole test run from ending.
      stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
    });
    this.process = child;
    for await (const line of createInterface(child.stdout as Readable)) {
      if (!line.startsWith('{')) continue;
      const { url, control } = JSON.parse(line);
      this.url = url;
      this.controlUrl = control;
      return this;
    }
    throw new Error('The practice server did not start; is dist/ built?');
  }

  /** Whoever asks keeps the cookies. */
  async logIn(as: APIRequestContext, { name, password }: User): Promise<void> {
    const answer = await as.post(`${this.address}v2/api/auth?client=test`, {
      form: { user: name, password },
    });
    const { success, error } = await answer.json();
    if (!success) throw new Error(`${name} can't log in: ${error}`);
  }

  /** For the next test, whatever the last one has left switched off. */
  async recover(): Promise<void> {
    if (this.isRunning(this.process)) await this.control.recover();
    else await this.start();
  }

  private isRunning(child: ChildProcess | undefined): child is ChildProcess {
    return child?.exitCode === null && child.signalCode === null;
  }

  /** As if it had crashed; it can start again. */
  async stop(): Promise<void> {
    const child = this.process;
    if (!this.isRunning(child)) return;
    const exit = once(child, 'exit');
    child.kill('SIGKILL');
    await exit;
  }

  async end(): Promise<void> {
    await this.stop();
    rmSync(this.folder, { recursive: true });
  }

  private async command(name: string, options: object): Promise<unknown> {
    const answer = await fetch(this.controlUrl + name, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(options),
    });
    if (!answer.ok) throw new Error(`${name}: ${await answer.text()}`);
    return answer.json();
  }
}
