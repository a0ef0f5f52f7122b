import { computed, DestroyRef, Injectable, inject, linkedSignal, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { isProblem } from '#features/notifications/shared/notification-toasts';
import { PlatformInfo } from '#foundation/contract/client';
import { CallControlMenu } from './call-control-menu';
import { type CallCard, CallPlaces } from './call-places';
import { ownConferenceCall } from './conference-members.component';
import { CallTransfers } from './transfers';

/** How many buttons a call has at most, with the one that leads to the others. */
export const mostTools = 8;
/** In pixels, as `calls.css` draws them, each with the gap beside it: a line, a large card without its tools, and a tool. */
export const [lineHeight, cardHeight, toolHeight] = [84, 196, 60];
const [toolWidth, margins, gap] = [74, 28, 8];
/** Of one that says what went wrong, with the gap beside it. */
export const noticeHeight = 132;
/** On the way from one card to the next, the pointer is beside both; a finger that is lifted has left. */
const leftAfterMsecs = () => (PlatformInfo.isTouch() ? 0 : 700);

interface Shape {
  /** The id of the card at the top, and for how many buttons it has room; without any, it is a line, too. */
  readonly top?: string;
  readonly tools: number;
  /** Those at the lower end, from above. */
  readonly lines: readonly string[];
}

/**
 * The cards of the user's calls, floating over the window or in the column "Notifications". What holds in both places:
 *
 * - The column has its height, whatever is in it. At its top stands one large card: where the user has something open, or
 *   else the talk, or whoever has rung for longest. All others are lines at the lower end, equally high, the newest on top.
 * - Messages stand between, and give way first; calls that are over go next, then the large card puts its buttons behind
 *   "more", row by row. Only what went wrong has its room before those buttons.
 * - While the pointer or an open menu is there, no card changes its place or form, unless the user opens something with it,
 *   or has to read what went wrong.
 */
@Injectable()
export class CardList {
  private readonly places = inject(CallPlaces);
  private readonly actions = inject(CallControlMenu);
  private readonly transfers = inject(CallTransfers);
  private readonly displayed = displayedHere();
  private readonly now = computed(() =>
    this.displayed().calls.filter((call) => this.places.placeOf(call) === 'Card'),
  );
  /** Of the column; unknown where it takes what it needs. */
  readonly size = signal<{ readonly width: number; readonly height: number } | undefined>(undefined);

  /** What is over goes when there is nothing else that would take its place. */
  private readonly isUsed = computed(
    () => this.now().some(({ state }) => state !== 'Ended') || !!this.displayed().notifications.length,
  );
  /** Where nothing was, nobody has come to it. */
  private readonly pointedAt = linkedSignal({ source: this.isUsed, computation: () => false });
  private leaving?: ReturnType<typeof setTimeout>;
  private readonly menuOpen = signal(false);
  readonly steady = computed(() => (this.pointedAt() && this.isUsed()) || this.menuOpen());

  /** Something went wrong, maybe with what was just pressed. An open menu stays. */
  readonly hasProblem = computed(() => !this.menuOpen() && this.displayed().notifications.some(isProblem));

  readonly calls = this.places.keepUsed(this.now, 'Card', this.steady);
  private readonly cards = computed(() => this.places.cardsOf(this.calls()));
  /** With which something is open, what was opened last at the end. */
  private readonly opened = linkedSignal<readonly string[], readonly string[]>({
    source: () => this.cards().flatMap((card) => (this.places.isOpen(card) ? card.id : [])),
    computation: (now, last) => {
      const before = last?.value.filter((id) => now.includes(id)) ?? [];
      return [...before, ...now.filter((id) => !before.includes(id))];
    },
  });

  private readonly shape = linkedSignal<
    { readonly cards: readonly CallCard[]; readonly opened?: string; readonly steady: boolean },
    Shape
  >({
    source: () => ({ cards: this.cards(), opened: this.opened().at(-1), steady: this.steady() }),
    computation: (now, last) => {
      const ids = now.cards.map(({ id }) => id);
      const { top = '', lines = [], tools: before = 0 } = last?.value ?? {};
      const arranged = this.arrange(now.cards, now.opened);
      if (!now.steady || !ids.includes(top)) return arranged;
      const tools = this.hasProblem() ? Math.min(before, arranged.tools) : before;
      const kept = lines.filter((id) => ids.includes(id));
      const isNew = (card: CallCard) => card.id !== top && !kept.includes(card.id) && !isOver(card);
      for (const { id } of now.cards.filter(isNew)) {
        // Without room for one more, it takes the place of one that is over.
        const isFull = !this.toolsBeside(kept.length + 1);
        const over = isFull ? now.cards.find((card) => kept.includes(card.id) && isOver(card)) : undefined;
        if (over) kept[kept.indexOf(over.id)] = id;
        else kept.unshift(id);
      }
      const at = now.opened === last?.source.opened ? -1 : kept.indexOf(now.opened ?? '');
      return at < 0 ? { top, tools, lines: kept } : { top: kept[at]!, tools, lines: kept.with(at, top) };
    },
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.leaving));
  }

  pointAt(isThere: boolean): void {
    clearTimeout(this.leaving);
    if (isThere) this.pointedAt.set(true);
    else this.leaving = setTimeout(() => this.pointedAt.set(false), leftAfterMsecs());
  }

  /** It lies beside the cards. */
  holdFor(menuOpen: boolean): void {
    this.menuOpen.set(menuOpen);
    this.pointAt(true);
    if (!menuOpen) this.pointAt(false);
  }

  /** A note that is open already, but folded since something was opened with another card, comes to the top again. */
  unfold(call: Call, panel: string): boolean {
    const card = this.cards().find(({ calls }) => calls.includes(call));
    if (!card || this.isAtTop(card.id) || this.places.panelOf(call, 'Card') !== panel) return false;
    this.opened.update((ids) => [...ids.filter((id) => id !== card.id), card.id]);
    return true;
  }

  isAtTop(id: string): boolean {
    return this.shape().top === id;
  }

  /** For how many buttons a card has room; one without any takes a line. */
  toolsOf(id: string): number {
    return this.isAtTop(id) ? this.shape().tools : 0;
  }

  /** From above, with the messages at 1; nothing for what has no room. */
  placeOf(id: string): number | undefined {
    if (this.isAtTop(id)) return 0;
    const line = this.shape().lines.indexOf(id);
    return line < 0 ? undefined : line + 2;
  }

  private arrange(cards: readonly CallCard[], opened?: string): Shape {
    const [first] = cards.toSorted((a, b) => this.rankOf(a) - this.rankOf(b));
    const top = opened ?? first?.id;
    const others = cards.filter(({ id }) => id !== top).toReversed();
    const lines = this.toolsBeside(others.length) ? others : others.filter((card) => !isOver(card));
    const below = this.rowsBelow(cards.find(({ id }) => id === top));
    return { top, tools: this.toolsBeside(lines.length, below), lines: lines.map(({ id }) => id) };
  }

  /** What stands below the buttons of the large card has to be seen, too: who takes part, or with whom it can be connected. */
  private rowsBelow(card: CallCard | undefined): number {
    if (!card) return 0;
    return card.first.conferenceId ? 2 : Number(!!this.transfers.consultationOf(card.first));
  }

  private rankOf({ calls, first }: CallCard): number {
    const call = ownConferenceCall(calls) ?? first;
    const begins = call.personalCallDirection === 'Source' || this.actions.isAnswering(call);
    return { Open: 0, Ringing: begins ? 1 : 2, Hold: 3, Ended: 4 }[call.state];
  }

  /** In the large card, beside so many lines. */
  private toolsBeside(lines: number, rowsBelow = 0): number {
    const size = this.size();
    if (!size) return mostTools;
    // The last one needs no gap.
    const height = size.height + gap - (this.hasProblem() ? noticeHeight : 0);
    const rowsBeside = (count: number) =>
      Math.max(0, Math.floor((height - count * lineHeight - cardHeight) / toolHeight));
    // With room for two lines from the start, the buttons stay where they are when others call.
    const rows = Math.max(Math.min(1, rowsBeside(lines)), rowsBeside(Math.max(2, lines)) - rowsBelow);
    return Math.min(mostTools, rows * Math.floor((size.width - margins) / toolWidth));
  }
}

const isOver = ({ calls }: CallCard) => calls.every(({ state }: Call) => state === 'Ended');
