import { computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { createSearchMatchers } from '#foundation/search';
import { PendingInput } from './pending-input';

/** What is meant without Enter. A name that begins like this comes before all in which it stands somewhere. */
export function onlyFitting<T>(
  found: readonly T[],
  name: string,
  textsOf: (one: T) => readonly string[],
): T | undefined {
  const fitting = createSearchMatchers(name)
    .map((matches) => found.filter((one) => matches(textsOf(one))))
    .find(({ length }) => length);
  return fitting?.length === 1 ? fitting[0] : undefined;
}

/** What a field does for the name that is typed in it. */
export interface NameFinder {
  /** What there is to choose from answers this name, and no earlier one. */
  isAnswered(name: string): boolean;
  /** How to choose what is meant: with Enter, what the keys have reached; otherwise the only one that fits. */
  find(byEnter: boolean): (() => void) | undefined;
  /** Somebody waits for a choice. */
  hurry(): void;
  /** Shows again what there is to choose from, to whoever wants to go on without a choice. */
  askAgain(): void;
}

interface SentName {
  readonly name: string;
  readonly byEnter: boolean;
}

/**
 * A name that is typed to choose whom or what it means. Enter counts as soon as there is an answer, and letters that
 * follow begin the next name. Whoever goes on without Enter has chosen too, if only one fits. Otherwise the name stays in
 * the field, and nothing can be saved or started with it.
 */
export class TypedName {
  private readonly typed = signal<string | undefined>(undefined);
  /** Without an answer so far. */
  private readonly sent = signal<readonly SentName[]>([]);
  private readonly unfound: string[] = [];
  /** What there has to be an answer to. */
  readonly searched = computed(() => this.sent()[0]?.name ?? this.typed() ?? '');
  /** What stands in the field; nothing while that is what has been chosen. */
  readonly text = computed(() => this.typed() ?? this.sent().at(-1)?.name);
  readonly isAsking = computed(() => this.sent().length > 0);
  /** Is no choice, although somebody has gone on. */
  readonly isUnclear = signal(false);
  private readonly pending = inject(PendingInput);
  private release: (() => void) | undefined;
  private accept: (() => void) | undefined;

  constructor(private readonly finder: NameFinder) {
    effect(() => {
      // The next one may have the same name.
      if (this.sent().length && finder.isAnswered(this.searched())) untracked(() => this.answer());
    });
    inject(DestroyRef).onDestroy(() => this.giveUp());
  }

  type(name: string): void {
    this.typed.set(name);
    this.isUnclear.set(false);
    this.tell();
  }

  /** What is typed next takes the place of what was chosen, though browsers unselect a text on which one clicks. */
  keepSelection(mouseup: Event): void {
    // A touch would no longer bring up the keyboard.
    if (this.text() === undefined && !PlatformInfo.isTouch()) mouseup.preventDefault();
  }

  goOn(byEnter = false): void {
    const name = untracked(this.typed);
    if (name === undefined || (untracked(this.isUnclear) && !byEnter)) return;
    this.typed.set(undefined);
    this.isUnclear.set(false);
    if (name.trim()) this.sent.update((sent) => [...sent, { name, byEnter }]);
    this.tell();
    if (untracked(() => this.isAsking() && this.finder.isAnswered(this.searched()))) this.answer();
  }

  /** There is no answer any more. */
  refuse(): void {
    const name = untracked(this.text);
    this.typed.set(name);
    this.sent.set([]);
    this.isUnclear.set(!!name?.trim());
    this.tell();
  }

  /** The field shows again what is chosen. */
  giveUp(): void {
    this.typed.set(undefined);
    this.sent.set([]);
    this.unfound.length = 0;
    this.isUnclear.set(false);
    this.tell();
  }

  /** Whoever types the next name is not disturbed by one that nobody has. */
  private answer(): void {
    const [first, ...others] = untracked(this.sent);
    if (!first) return;
    const choose = untracked(() => this.finder.find(first.byEnter));
    this.sent.set(others);
    if (choose) choose();
    else this.unfound.push(first.name);
    if (!others.length && untracked(this.typed) === undefined && this.unfound.length) {
      this.typed.set(this.unfound.pop());
      this.isUnclear.set(true);
    }
    this.tell();
  }

  private tell(): void {
    const [typed, isAsking, isUnclear] = untracked(() => [this.typed(), this.isAsking(), this.isUnclear()]);
    if (isUnclear)
      this.accept ??= this.pending.refuse(
        () => this.giveUp(),
        () => this.finder.askAgain(),
      );
    else {
      this.accept?.();
      this.accept = undefined;
    }
    if (isAsking || (typed?.trim() && !isUnclear))
      this.release ??= this.pending.waitFor(
        () => this.giveUp(),
        () => this.finder.hurry(),
      );
    else {
      this.release?.();
      this.release = undefined;
    }
  }
}
