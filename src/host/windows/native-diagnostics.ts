import { getLogger } from '../../foundation/contract/logging';
import type { Window } from './window';

const log = getLogger('NativeDiagnostics');

/**
 * For machines where a notification takes the keyboard from other programs: notes what each native call does to the
 * notification window, and who has the foreground before and after it.
 */
export function diagnoseNativeOperations(window: Window, foreground: () => string | undefined): void {
  const describe = () => {
    const { visible, focused, focusable } = window;
    return { visible, focused, focusable, foreground: foreground() };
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
