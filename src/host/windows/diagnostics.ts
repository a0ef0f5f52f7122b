import { execFile } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { app, contentTracing } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { WindowDiagnosis } from '../contract/windows';
import { SnapshotFiles } from './snapshot-files';
import type { Window } from './window';

const log = getLogger('Diagnostics');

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

async function writeHeapSnapshot(window: Window): Promise<void> {
  const files = new SnapshotFiles(join(app.getPath('userData'), '..', 'crashes', 'snapshots'));
  const { webContents } = window.nativeWindow;
  await files.add(window.windowType, (file) => webContents.takeHeapSnapshot(file));
  log.i(`Wrote a heap snapshot of ${window}`)();
}
