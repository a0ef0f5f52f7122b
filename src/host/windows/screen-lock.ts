import { getLogger } from '#foundation/contract/logging';

export type Deferred = 'size' | 'focusable' | 'focus';

type Action = () => void;

const log = getLogger('ScreenLock');

/** The system takes a moment after unlocking before it heeds what a program wants of its windows. */
const settlingMsecs = 1000;

/** While the screen is locked, changes to windows are lost or do harm, so they wait. */
export class ScreenLock {
  private locked = false;
  private timer: NodeJS.Timeout | undefined;
  private readonly waiting: Readonly<Record<Deferred, Map<string | number, Action>>> = {
    size: new Map(),
    focusable: new Map(),
    focus: new Map(),
  };

  /** `afterSizes` runs between the sizes and the rest. */
  constructor(private readonly afterSizes: Action) {}

  /** Now, or after unlocking; of several changes to the same thing the last one counts. */
  run(kind: Deferred, key: string | number, action: Action): void {
    if (!this.locked) {
      action();
      return;
    }
    const actions = this.waiting[kind];
    actions.delete(key);
    actions.set(key, action);
  }

  /** A window that has closed wants nothing more. */
  forget(key: string | number): void {
    for (const actions of Object.values(this.waiting)) actions.delete(key);
  }

  lock(): void {
    clearTimeout(this.timer);
    this.locked = true;
  }

  unlock(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.replay(), settlingMsecs);
  }

  private replay(): void {
    this.locked = false;
    const { size, focusable, focus } = this.waiting;
    log.i(`Unlocked: ${size.size} sizes, ${focusable.size} focusable, ${focus.size} focus changes waited`)();
    runAll(size);
    this.afterSizes();
    runAll(focusable);
    runAll(focus);
  }
}

function runAll(actions: Map<string | number, Action>): void {
  const waiting = [...actions.values()];
  actions.clear();
  for (const action of waiting) {
    try {
      action();
    } catch (error) {
      log.reason('A window change after unlocking', error)();
    }
  }
}
