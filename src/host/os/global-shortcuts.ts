import type { GlobalShortcut } from 'electron';
import type { Clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { Target } from '#foundation/contract/windows';

const maxAttempts = 10;
const retryMsecs = 1000;
/** A key that is held down repeats itself: for the first time after a while, then many times a second. */
const [firstRepeatMsecs, repeatMsecs] = [700, 100];

const log = getLogger('GlobalShortcuts');

interface Shortcut {
  readonly holders: Set<Target>;
  readonly registered: Promise<void>;
}

/** Keys that work while another program has the keyboard. */
export class GlobalShortcuts {
  readonly onHotkey = new EventDispatcher<string>();
  /** Who wants each of them; the system gives a shortcut only once. */
  private readonly shortcuts = new Map<string, Shortcut>();
  /** When each was last taken for a press, and last heard of. */
  private readonly presses = new Map<string, { readonly taken: number; readonly heard: number }>();

  constructor(
    private readonly system: Pick<GlobalShortcut, 'register' | 'unregister'>,
    private readonly isOnline: () => boolean,
    private readonly clock: Clock,
  ) {}

  async registerHotkey(accelerator: string, holder: Target): Promise<void> {
    const holders = new Set([holder]);
    const shortcut = this.shortcuts.get(accelerator) ?? {
      holders,
      registered: this.register(accelerator, holders),
    };
    shortcut.holders.add(holder);
    this.shortcuts.set(accelerator, shortcut);
    try {
      await shortcut.registered;
    } catch (error) {
      if (this.shortcuts.get(accelerator) === shortcut) this.shortcuts.delete(accelerator);
      throw error;
    }
  }

  unregisterHotkey(accelerator: string, holder: Target): void {
    const { holders } = this.shortcuts.get(accelerator) ?? {};
    if (!holders?.delete(holder) || holders.size) return;
    this.shortcuts.delete(accelerator);
    this.system.unregister(accelerator);
  }

  /** The window's page has gone. */
  release(holder: Target): void {
    for (const accelerator of this.shortcuts.keys()) this.unregisterHotkey(accelerator, holder);
  }

  /** Those that we hold already are the user's own. */
  checkHotkey(accelerator: string): boolean {
    if (this.shortcuts.has(accelerator)) return true;
    const free = this.tryRegister(accelerator, () => {});
    if (free) this.system.unregister(accelerator);
    return free;
  }

  checkHotkeyTrigger(accelerator: string, timeoutMsecs: number): Promise<boolean | undefined> {
    if (this.shortcuts.has(accelerator)) return Promise.resolve(true);
    const msecs = timeoutMsecs >= 1000 ? timeoutMsecs : 10_000;
    return new Promise((resolve) => {
      const end = (result: boolean | undefined) => {
        cancel();
        this.system.unregister(accelerator);
        resolve(result);
      };
      const cancel = this.clock.after(msecs, () => end(undefined));
      if (this.tryRegister(accelerator, () => end(true))) return;
      cancel();
      resolve(false);
    });
  }

  /** Another program may only be ending that still has the keys, so it is tried for a while. */
  private async register(accelerator: string, holders: ReadonlySet<Target>): Promise<void> {
    for (let attempt = 1; !this.system.register(accelerator, () => this.pressed(accelerator)); attempt++) {
      if (attempt === maxAttempts) {
        throw new Error(
          `Hotkey '${accelerator}' registration failed on attempt #${attempt}. No more attempts remaining.`,
        );
      }
      await new Promise<void>((resolve) => void this.clock.after(retryMsecs, resolve));
      if (!holders.size) return; // given up meanwhile
    }
    log.i(`Hotkey '${accelerator}' registered successfully`)();
  }

  private tryRegister(accelerator: string, pressed: () => void): boolean {
    try {
      return !!accelerator && this.system.register(accelerator, pressed);
    } catch (error) {
      log.reason(`Failed to check hotkey ${accelerator}`, error, { logErrorAsWarn: true })();
      return false;
    }
  }

  private pressed(accelerator: string): void {
    if (!this.isOnline()) return;
    const now = this.clock.now();
    const last = this.presses.get(accelerator);
    const isRepeated = !!last && (now - last.taken < firstRepeatMsecs || now - last.heard < repeatMsecs);
    this.presses.set(accelerator, { taken: isRepeated ? last.taken : now, heard: now });
    if (!isRepeated) this.onHotkey.trigger(accelerator);
  }
}
