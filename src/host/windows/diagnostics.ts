import { execFile } from 'node:child_process';
import { chmodSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { app, contentTracing } from 'electron';
import { getLogger } from '../../foundation/contract/logging';
import type { Window } from './window';

const log = getLogger('Diagnostics');

export type WindowDiagnosis =
  'pause' | 'halt' | 'snapshot' | 'report' | 'sample' | 'startTrace' | 'stopTrace';

const onDesktop = (file: string) => join(app.getPath('desktop'), file);

/** For developers who look into a running window; each leaves its file on the desktop or says in the log what it did. */
export const diagnose: Readonly<Record<WindowDiagnosis, (window: Window) => Promise<void>>> = {
  /** The page stops only while its developer tools are open. */
  pause: (window) => window.nativeWindow.webContents.executeJavaScript('debugger'),

  async halt(window) {
    const { debugger: protocol } = window.nativeWindow.webContents;
    if (!protocol.isAttached()) protocol.attach('1.3');
    await protocol.sendCommand('Debugger.enable');
    await protocol.sendCommand('Debugger.pause');
  },

  snapshot: writeHeapSnapshot,

  async report() {
    process.report.writeReport(onDesktop(`report-${process.pid}.json`));
  },

  /** A tool of macOS. */
  async sample(window) {
    const pid = window.nativeWindow.webContents.getOSProcessId();
    const { stdout, stderr } = await promisify(execFile)('sample', [String(pid), '5']);
    if (stdout) writeFileSync(onDesktop(`sample-${pid}.txt`), stdout);
    if (stderr) writeFileSync(onDesktop(`sample-${pid}-err.txt`), stderr);
  },

  async startTrace() {
    await contentTracing.startRecording({
      included_categories: [
        'v8.execute',
        'devtools.timeline',
        'blink',
        'disabled-by-default-v8.cpu_profiler',
      ],
      recording_mode: 'record-until-full',
    });
  },

  async stopTrace() {
    await contentTracing.stopRecording(onDesktop('trace.json'));
  },
};

const snapshotsKept = 2;

/** It holds everything that the page knows, so only the user may read it, and old ones go. */
async function writeHeapSnapshot(window: Window): Promise<void> {
  const folder = join(app.getPath('userData'), '..', 'crashes', 'snapshots');
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  chmodSync(folder, 0o700);
  const file = join(folder, `${window.windowType}-${Date.now()}.heapsnapshot`);
  await window.nativeWindow.webContents.takeHeapSnapshot(file);
  chmodSync(file, 0o600);
  for (const old of supersededSnapshots(readdirSync(folder), window.windowType)) rmSync(join(folder, old));
  log.i(`Wrote a heap snapshot of ${window} to ${file}`)();
}

/** All but the newest of this type of window. */
export function supersededSnapshots(files: readonly string[], windowType: string): string[] {
  return files
    .filter((file) => file.startsWith(`${windowType}-`) && file.endsWith('.heapsnapshot'))
    .sort()
    .slice(0, -snapshotsKept);
}
