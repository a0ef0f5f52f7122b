import type { BrowserWindow } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { Window } from './window';

const log = getLogger('NativeDiagnostics');

/**
 * For machines where a notification takes the keyboard from other programs: notes what each native call does to the
 * notification window, and who has the foreground before and after it.
 */
export function diagnoseNativeOperations(window: Window, foreground: () => string | undefined): void {
  const handle = getNativeWindowHandle(window.nativeWindow);
  const describe = () => {
    const { visible, focused, focusable } = window;
    return { handle, visible, focused, focusable, foreground: foreground() };
  };
  window.nativeOperationDiagnostics = (reason, operation, logAlways) => {
    const before = describe();
    try {
      operation();
    } finally {
      const after = describe();
      const changed = after.foreground !== before.foreground;
      if (logAlways || changed) {
        log.i(`native ${reason}${changed ? ' foreground changed' : ''}`, { before, after })();
      }
    }
  };
}

/** As other programs write it that look at windows. */
export function getNativeWindowHandle(
  window: Pick<BrowserWindow, 'getNativeWindowHandle'>,
): string | undefined {
  try {
    const handle = window.getNativeWindowHandle();
    if (handle.length >= 8) return `${handle.readBigUInt64LE()}`;
    return handle.length >= 4 ? `${handle.readUInt32LE()}` : handle.toString('hex') || undefined;
  } catch {
    return undefined;
  }
}
