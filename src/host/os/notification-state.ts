import { execFile } from 'node:child_process';
import { createRequire } from 'node:module';
import { promisify } from 'node:util';
import { getLogger } from '#foundation/contract/logging';

/** Why the system holds notifications back, if it does. */
export type NotificationState = 'Accepts' | 'NotPresent' | 'Busy' | 'PresentationMode' | 'QuietHours';

type Koffi = typeof import('koffi');
type NativeCall = ReturnType<ReturnType<Koffi['load']>['func']>;

const log = getLogger('NotificationState');

/** By the numbers that the shell of Windows answers. A game that fills the screen is as good as a presentation. */
const shellStates: readonly NotificationState[] = [
  'Accepts',
  'NotPresent',
  'Busy',
  'PresentationMode',
  'PresentationMode',
  'Accepts',
  'QuietHours',
  'Accepts',
];

/** The place where Windows publishes the mode that the user has chosen. */
const focusAssistState = 0x0d83063ea3bf1c75n;

/** Nothing where the system doesn't tell. */
export function notificationStateQuery(): (() => Promise<NotificationState>) | undefined {
  if (process.platform === 'darwin') return askMac;
  if (process.platform !== 'win32') return undefined;
  try {
    return askWindows();
  } catch (error) {
    log.reason('Notification state', error)();
    return undefined;
  }
}

function askWindows(): () => Promise<NotificationState> {
  const koffi: Koffi = createRequire(import.meta.url)('koffi');
  const shellState = koffi
    .load('shell32.dll')
    .func('int __stdcall SHQueryUserNotificationState(_Out_ int *)');
  const readState = koffi
    .load('ntdll.dll')
    .func(
      'int __stdcall NtQueryWnfStateData(uint64_t *, void *, void *, _Out_ uint32_t *, _Out_ uint32_t *, _Inout_ uint32_t *)',
    );
  return async () => {
    const state = [0];
    await callAside(shellState, state);
    const known = shellStates[state[0] ?? 0] ?? 'Accepts';
    if (known !== 'Accepts') return known;
    const focusAssist = [0];
    await callAside(readState, [focusAssistState], null, null, [0], focusAssist, [4]);
    // Who is on the priority list, Windows tells nobody by a documented way.
    return focusAssist[0] ? 'QuietHours' : 'Accepts';
  };
}

/** In a thread of its own, as the shell of Windows can hang. */
function callAside(call: NativeCall, ...args: readonly unknown[]): Promise<number> {
  return new Promise((resolve, reject) => {
    call.async(...args, (error: Error | null, result: number) => (error ? reject(error) : resolve(result)));
  });
}

/** The sign of a focus stands in the menu bar exactly as long as the focus is on. */
async function askMac(): Promise<NotificationState> {
  const sign = ['read', 'com.apple.controlcenter', 'NSStatusItem Visible FocusModes'];
  const { stdout } = await promisify(execFile)('/usr/bin/defaults', sign).catch(() => ({ stdout: '' }));
  return stdout.trim() === '1' ? 'QuietHours' : 'Accepts';
}
