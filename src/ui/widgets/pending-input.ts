import { computed, Injectable, signal, untracked } from '@angular/core';

interface PendingAct {
  readonly giveUp: () => void;
  readonly hurry?: () => void;
}

interface Refusal {
  readonly giveUp: () => void;
  readonly explain: () => void;
}

/**
 * What somebody has begun in a field and what is not its value yet: a name that was chosen before the server has found
 * it, a file on its way, an entry that is written in a popup. Each app has one of these: it stays open meanwhile, and
 * whoever saves or starts something waits until all is `settled`.
 */
@Injectable({ providedIn: 'root' })
export class PendingInput {
  private readonly acts = signal<ReadonlySet<PendingAct>>(new Set());
  private readonly refusals = signal<ReadonlySet<Refusal>>(new Set());
  readonly waits = computed(() => this.acts().size > 0);
  /** Also by what can't be used as it is written. */
  readonly isUnfinished = computed(() => this.waits() || this.refusals().size > 0);
  private readonly goOn = signal<((isSettled: boolean) => void) | undefined>(undefined);
  /** Somebody has asked to save, and need not ask again. */
  readonly isAwaited = computed(() => !!this.goOn());

  /**
   * Until the answer is called, with false when nothing came of it. `giveUp` ends it together with all other changes;
   * `hurry` is told that somebody waits for it now.
   */
  waitFor(giveUp: () => void, hurry?: () => void): (isDone?: boolean) => void {
    const act = { giveUp, hurry };
    this.acts.update((acts) => new Set(acts).add(act));
    return (isDone = true) => {
      if (!untracked(this.acts).has(act)) return;
      this.acts.update((acts) => new Set([...acts].filter((other) => other !== act)));
      if (!isDone) this.answer(false);
      else if (!untracked(this.waits)) this.answer(true);
    };
  }

  /** What is written can't be used. Until the answer is called, nobody goes on, but is led back to it by `explain`. */
  refuse(giveUp: () => void, explain: () => void): () => void {
    const refusal = { giveUp, explain };
    this.refusals.update((refusals) => new Set(refusals).add(refusal));
    return () =>
      this.refusals.update((refusals) => new Set([...refusals].filter((other) => other !== refusal)));
  }

  /** False when there is no reason left to go on. Who asks twice gets one yes. */
  async settled(): Promise<boolean> {
    this.answer(false);
    if (untracked(this.waits)) {
      const isSettled = new Promise<boolean>((resolve) => this.goOn.set(resolve));
      for (const { hurry } of untracked(this.acts)) hurry?.();
      if (!(await isSettled)) return false;
    }
    const [refusal] = untracked(this.refusals);
    refusal?.explain();
    return !refusal;
  }

  giveUp(): void {
    this.answer(false);
    for (const { giveUp } of [...untracked(this.acts), ...untracked(this.refusals)]) giveUp();
  }

  private answer(isSettled: boolean): void {
    const goOn = untracked(this.goOn);
    this.goOn.set(undefined);
    goOn?.(isSettled);
  }
}
