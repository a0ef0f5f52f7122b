import { computed, type Signal, signal } from '@angular/core';

const shownMsecs = 1500;

/** Goes on showing what the user has just entered while the setting behind it still reports what it was. */
export class DelayedCommitValue<T> {
  private readonly local = signal<{ readonly value: T } | undefined>(undefined);
  private timer?: ReturnType<typeof setTimeout>;
  readonly displayValue: Signal<T>;

  constructor(source: () => T) {
    this.displayValue = computed(() => {
      const local = this.local();
      return local ? local.value : source();
    });
  }

  onInput(value: T, commit: (value: T) => void): void {
    this.local.set({ value });
    clearTimeout(this.timer);
    commit(value);
    this.timer = setTimeout(() => this.local.set(undefined), shownMsecs);
  }

  destroy(): void {
    clearTimeout(this.timer);
    this.local.set(undefined);
  }
}
