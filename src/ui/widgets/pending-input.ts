import { computed, Injectable, signal, untracked } from '@angular/core';

/**
 * What somebody has begun in a field and what is not its value yet: a name that was chosen before the server has found
 * it, a file on its way, an entry that is written in a popup. Each app has one of these: it stays open meanwhile, and
 * whoever saves or starts something waits until all is `settled`.
 */
@Injectable({ providedIn: 'root' })
export class PendingInput {
  private readonly acts = signal<ReadonlySet<() => void>>(new Set());
  readonly waits = computed(() => this.acts().size > 0);
  private readonly goOn = signal<((isSettled: boolean) => void) | undefined>(undefined);
  /** Somebody has asked to save, and need not ask again. */
  readonly isAwaited = computed(() => !!this.goOn());

  /** Until the answer is called, with false when nothing came of it. `giveUp` ends it together with all other changes. */
  waitFor(giveUp: () => void): (isDone?: boolean) => void {
    const act = () => giveUp();
    this.acts.update((acts) => new Set(acts).add(act));
    return (isDone = true) => {
      if (!untracked(this.acts).has(act)) return;
      this.acts.update((acts) => new Set([...acts].filter((other) => other !== act)));
      if (!isDone) this.answer(false);
      else if (!untracked(this.waits)) this.answer(true);
    };
  }

  /** False when there is no reason left to go on. Who asks twice gets one yes. */
  async settled(): Promise<boolean> {
    this.answer(false);
    if (!untracked(this.waits)) return true;
    return new Promise((resolve) => this.goOn.set(resolve));
  }

  giveUp(): void {
    this.answer(false);
    for (const giveUp of untracked(this.acts)) giveUp();
  }

  private answer(isSettled: boolean): void {
    const goOn = untracked(this.goOn);
    this.goOn.set(undefined);
    goOn?.(isSettled);
  }
}
