import { computed, signal } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { findOptionType, type MessageBoxOption, type MessageBoxOptionType, type Typed } from './options';

interface Shown extends Typed {
  readonly options: readonly MessageBoxOption[];
}

const log = getLogger('MessageBoxOptions');
/** Nobody waits any longer for a message to go out. */
const patienceMsecs = 1000;

/** The list that is open beside the cursor, and which of its entries Enter would take. */
export class OptionList {
  private readonly shown = signal<Shown | undefined>(undefined);
  readonly focusedIndex = signal(-1);
  readonly options = computed(() => this.shown()?.options ?? []);
  readonly visible = computed(() => this.options().length > 0);
  readonly horizontal = computed(() => !!this.shown()?.type.horizontal);
  /** Answers can overtake each other. */
  private lastLookup = 0;
  private lookup: Promise<void> = Promise.resolve();

  /** Shows what fits the text before the cursor. */
  update(types: readonly MessageBoxOptionType[], before: string): void {
    this.lookup = this.find(types, before);
  }

  /** It is known whether there is anything to choose. */
  async settled(): Promise<void> {
    await PromiseHelper.timeoutPromise(this.lookup, patienceMsecs).catch(() => {});
  }

  private async find(types: readonly MessageBoxOptionType[], before: string): Promise<void> {
    const lookup = ++this.lastLookup;
    const typed = findOptionType(types, before);
    if (!typed) {
      this.close();
      return;
    }
    try {
      const { options, focusFirst } = await typed.type.find(typed.searchTerm);
      if (lookup !== this.lastLookup) return;
      const ids = (list: readonly MessageBoxOption[]) => list.map(({ id }) => id).join('\n');
      const isSame = ids(options) === ids(this.options());
      this.shown.set({ ...typed, options });
      if (!isSame) this.focusedIndex.set(focusFirst && options.length ? 0 : -1);
    } catch (error) {
      log.reason('Options', error)();
    }
  }

  close(): void {
    this.lastLookup++;
    this.shown.set(undefined);
    this.focusedIndex.set(-1);
  }

  /** Goes round at both ends; false for a key that does not move. */
  moveByKey(key: string): boolean {
    const steps: Readonly<Record<string, number>> = this.horizontal()
      ? { ArrowLeft: -1, ArrowRight: 1, ArrowUp: 1, ArrowDown: -1 }
      : { ArrowUp: -1, ArrowDown: 1 };
    const by = steps[key];
    if (!by) return false;
    const { length } = this.options();
    this.focusedIndex.update((index) => (index < 0 ? 0 : (index + by + length) % length));
    return true;
  }

  /** Closes the list and answers what was chosen from it. */
  take(
    index = this.focusedIndex(),
  ): { readonly option: MessageBoxOption; readonly typed: Typed } | undefined {
    const typed = this.shown();
    const option = typed?.options[index];
    if (!typed || !option) return undefined;
    this.close();
    return { option, typed };
  }
}
