import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { createIpcServer } from '#foundation/contract/messaging';
import type { Target } from '#foundation/contract/windows';
import type { Messenger } from '#foundation/messaging/messenger';
import { type RemoteControlService, remoteControlDescription } from '../contract/remote-control';
import type { Automation, LoadedAutomation } from './automation';

type Button = 'left' | 'right';

const log = getLogger('RemoteControl');

/** Programs need a moment between the user's keys and ours. */
const keyPauseMsecs = 100;
/** As the user presses a shortcut to have something copied, some of them are still down. */
const modifiers = [
  'alt',
  'right_alt',
  'shift',
  'right_shift',
  'control',
  'right_control',
  'meta',
  'right_meta',
];

const buttonOf = (rightClick = false): Button => (rightClick ? 'right' : 'left');

/** Does with this computer's pointer what somebody else wants, as long as the user allows it. */
export class RemoteControlServiceImpl {
  /** The windows in which the user has agreed, with the buttons that each of them holds down. */
  private readonly granted = new Map<Target, Set<Button>>();

  constructor(
    private readonly loaded: LoadedAutomation,
    private readonly clock: Clock,
    private readonly platform = process.platform,
  ) {}

  serve(ipc: Messenger): void {
    const { loaded } = this;
    const forAll: Pick<RemoteControlService, 'remoteControlSupported' | 'getInitError'> = {
      remoteControlSupported: new DataEventDispatcher(loaded.status),
      getInitError: async () => ('error' in loaded ? loaded.error : undefined),
    };
    createIpcServer(ipc, forAll as RemoteControlService, remoteControlDescription, (window) => ({
      ...this.forWindow(window),
      grant: async () => {
        this.grant(window);
        if (typeof window === 'number') ipc.registerOnWindowReset(window, () => this.revoke(window));
      },
    }));
  }

  grant(window: Target): void {
    if (!this.granted.has(window)) this.granted.set(window, new Set());
    log.i('The user has allowed remote control')();
  }

  /** Lets go of what is still held, or the user's own next move would drag it along. */
  revoke(window: Target): void {
    const held = this.granted.get(window);
    this.granted.delete(window);
    for (const button of held ?? []) this.automation?.mouseToggle('up', button);
  }

  forWindow(window: Target) {
    const run = async (name: string, action: (automation: Automation, held: Set<Button>) => void) => {
      const held = this.granted.get(window);
      if (!held) throw new Error('The user has not allowed remote control');
      try {
        if (this.automation) action(this.automation, held);
      } catch (error) {
        log.reason(name, error, { logErrorAsWarn: true })();
        throw new Error(`Failed to ${name}`);
      }
    };
    const moveToRelative = (relativeX: number, relativeY: number) =>
      run(`move to (${relativeX}, ${relativeY})%`, (automation) => {
        const { width, height } = automation.getScreenSize();
        automation.moveMouse(Math.round(relativeX * width), Math.round(relativeY * height));
      });
    const toggle = (direction: 'down' | 'up', rightClick?: boolean) => {
      const button = buttonOf(rightClick);
      return run(`${button} mouse ${direction}`, (automation, held) => {
        automation.mouseToggle(direction, button);
        if (direction === 'down') held.add(button);
        else held.delete(button);
      });
    };
    const click = (rightClick?: boolean) =>
      run(`${buttonOf(rightClick)} click`, (automation) => automation.mouseClick(buttonOf(rightClick)));

    return {
      revoke: async () => this.revoke(window),
      movePixels: (x: number, y: number) =>
        run('trigger mouse movement', (automation) => {
          const from = automation.getMousePos();
          automation.moveMouse(from.x + x, from.y + y);
        }),
      moveToRelative,
      moveToAbsolute: (x: number, y: number) =>
        run(`move to (${x}, ${y})px`, (automation) => automation.moveMouse(x, y)),
      mouseDown: (rightClick?: boolean) => toggle('down', rightClick),
      mouseDownAt: async (x: number, y: number, rightClick?: boolean) => {
        await moveToRelative(x, y);
        await toggle('down', rightClick);
      },
      mouseUp: (rightClick?: boolean) => toggle('up', rightClick),
      mouseUpAt: async (x: number, y: number, rightClick?: boolean) => {
        await moveToRelative(x, y);
        await toggle('up', rightClick);
      },
      click,
      clickAt: async (x: number, y: number, rightClick?: boolean) => {
        await moveToRelative(x, y);
        await click(rightClick);
      },
      dblclick: () => run('trigger double click', (automation) => automation.mouseClick('left', true)),
      copyText: () => this.copyText(),
    };
  }

  /** For the user's own keys, so it needs no permission. */
  private async copyText(): Promise<boolean> {
    const { automation } = this;
    if (!automation) return false;
    await this.copyOnce(automation);
    // Some programs there only take the second one.
    if (this.platform === 'win32') await this.copyOnce(automation);
    return true;
  }

  private async copyOnce(automation: Automation): Promise<void> {
    await this.pause();
    for (const key of modifiers) {
      try {
        automation.keyToggle(key, 'up');
      } catch (error) {
        log.w(`Cannot release ${key}`, error)();
      }
    }
    await this.pause();
    automation.keyTap('c', this.platform === 'darwin' ? 'meta' : 'right_control');
  }

  private pause(): Promise<void> {
    return new Promise((resolve) => void this.clock.after(keyPauseMsecs, resolve));
  }

  private get automation(): Automation | undefined {
    return 'automation' in this.loaded ? this.loaded.automation : undefined;
  }
}
