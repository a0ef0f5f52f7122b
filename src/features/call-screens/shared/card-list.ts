import { computed, DestroyRef, effect, Injectable, inject, linkedSignal, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { isProblem } from '#features/notifications/shared/notification-toasts';
import { PlatformInfo } from '#foundation/contract/client';
import { EqualityHelper } from '#foundation/contract/equality';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { rem } from '#ui/widgets/media';
import { CallControlMenu } from './call-control-menu';
import { type CallCard, CallPlaces } from './call-places';
import { ownConferenceCall } from './conference-members.component';
import { CallTransfers } from './transfers';

/** How many buttons a call has at most, with the one that leads to the others. */
export const mostTools = 8;
/** In a column, which has room for three of them beside each other. */
const mostRows = 3;
/**
 * In rem, for the style sheet as well: a line, as low as it gets where room is scarce, a large card without its tools, one
 * row of these, what says that something went wrong, and the gap between all of them.
 */
export const sizes = { line: 4.75, lowLine: 2.75, large: 11.5, tools: 3.75, notice: 7.75, gap: 0.5 };
/** On the way from one card to the next, the pointer is beside both; a finger that is lifted has left. */
const leftAfterMsecs = () => (PlatformInfo.isTouch() ? 0 : 700);

/** Of whom the user talks to, or is about to; see `rankOf`. */
const rankOfTalk = 1;
type Turn = `${'talk' | 'panel'} ${string}`;

interface Room {
  readonly tools: number;
  readonly company: boolean;
}

interface Shape {
  /** The id of the card at the top, which is a line, too, where there is no room for more. */
  readonly top?: string;
  readonly isLarge: boolean;
  /** Those at the lower end, from above. */
  readonly lines: readonly string[];
}

/**
 * The cards of the user's calls, floating over the window or in the column "Notifications". What holds in both places:
 *
 * - The column has its height, whatever is in it. At its top stands one large card: what the user has turned to last, which
 *   is the talk or something open with a call, or else whoever has rung for longest. All others are lines at the lower end,
 *   equally high, the newest on top.
 * - The style sheet divides the room. Messages stand between, and give way first; then the lines get lower, what is open with
 *   the large card scrolls, and its buttons go behind "more", row by row. Who it is and "Hang up" or "Answer" always have room.
 * - While the pointer or an open menu is there, nothing that others do moves a card. What the user does leads: whom they
 *   answer, call or resume, and where they open something, is large at once, and changes places with the one before.
 *   Who calls while the pointer is on a message stands in a line below it.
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
  /** Of the column, in pixels; unknown where it takes what it needs. */
  readonly height = signal<number | undefined>(undefined);

  /** What is over goes when there is nothing else that would take its place. */
  private readonly isUsed = computed(
    () => this.now().some(({ state }) => state !== 'Ended') || !!this.displayed().notifications.length,
  );
  /** Where nothing was, nobody has come to it. */
  private readonly pointedAt = linkedSignal({ source: this.isUsed, computation: () => false });
  private leaving?: ReturnType<typeof setTimeout>;
  private entered?: string;
  private readonly menuOpen = signal(false);
  readonly steady = computed(() => (this.pointedAt() && this.isUsed()) || this.menuOpen());

  /** Something went wrong, maybe with what was just pressed. An open menu stays. */
  readonly hasProblem = computed(() => !this.menuOpen() && this.displayed().notifications.some(isProblem));

  readonly calls = this.places.keepUsed(this.now, 'Card', this.steady);
  private readonly cards = computed(() => this.places.cardsOf(this.calls()));
  /** What the user has turned to, with the latest at the end: whom they answer, call or resume, and where they open something. */
  private readonly turnedTo = linkedSignal<readonly Turn[], readonly Turn[]>({
    source: () => {
      const cards = this.cards();
      const talks = cards.filter((card) => this.rankOf(card) <= rankOfTalk);
      return [
        ...talks.map(({ id }): Turn => `talk ${id}`),
        ...cards.filter(this.isOpen).map(({ id }): Turn => `panel ${id}`),
      ];
    },
    computation: (now, last) => {
      const before = last?.value.filter((turn) => now.includes(turn)) ?? [];
      const begun = now.filter((turn) => !before.includes(turn));
      // Whoever answers a call in the middle of a note goes on with that, unless they open something else.
      const written = this.writtenTurn();
      const isPanel = (turn: Turn) => turn.startsWith('panel') && begun.includes(turn);
      const place = (turn: Turn) => (isPanel(turn) ? 2 : Number(turn === written));
      return [...before, ...begun].toSorted((a, b) => place(a) - place(b));
    },
  });

  readonly shape = linkedSignal<
    { readonly cards: readonly CallCard[]; readonly leads?: string; readonly steady: boolean },
    Shape
  >({
    source: () => ({
      cards: this.cards(),
      leads: this.turnedTo().at(-1)?.replace(/^\w+ /, ''),
      steady: this.steady(),
    }),
    computation: (now, last) => {
      const arranged = this.arrange(now.cards, now.leads);
      const ids = now.cards.map(({ id }) => id);
      // What is over stays as it was until it goes.
      const isSteady = now.steady || (!!last?.value.top && now.cards.every(isOver));
      if (!isSteady || !last) return arranged;
      // Without a call at the top, the pointer is on a message there.
      const { top: before = '', isLarge, lines } = last.value;
      const stays = (!before || ids.includes(before)) && (!now.leads || now.leads === last.source.leads);
      const top = stays ? before : arranged.top;
      // The two change places, and nothing else moves.
      const kept = lines.map((id) => (id === top ? before : id)).filter((id) => ids.includes(id));
      const isNew = (card: CallCard) =>
        card.id !== top && !kept.includes(card.id) && (!isOver(card) || this.isOpen(card));
      for (const { id } of now.cards.filter(isNew)) {
        // Where one more would cost the large card a row of buttons, it takes the place of one that is over.
        const isFull = !this.hasRoomBeside(kept.length + 1, mostRows);
        const over = isFull ? now.cards.find((card) => kept.includes(card.id) && isOver(card)) : undefined;
        if (over) kept[kept.indexOf(over.id)] = id;
        else kept.unshift(id);
      }
      const isHeld = top === before && !this.hasProblem();
      const hasRoom =
        (isHeld && (this.entered === top || kept.length <= lines.length)) ||
        this.hasRoomBeside(kept.length, 0, isHeld ? lines.length : 0);
      return { top, isLarge: (isLarge || top !== before) && hasRoom, lines: kept };
    },
  });

  /** What the room for the buttons of the large card depends on. */
  private readonly surroundings = computed(
    () => {
      const { top, lines } = this.shape();
      const rings = this.cards().some(
        ({ id, first }) => id === top && first.state === 'Ringing' && !this.begins(first),
      );
      const room = [this.height(), lines.length, this.hasProblem()].join();
      return { card: `${top} ${rings}`, room, steady: this.steady() };
    },
    { equal: EqualityHelper.equals },
  );
  /** What has room in the large card; it is tried again when there may be more, but not under the pointer. */
  readonly room = linkedSignal<ReturnType<typeof this.surroundings>, Room>({
    source: this.surroundings,
    computation: (now, last) =>
      now.steady && now.card === last?.source.card ? last.value : { tools: mostTools, company: true },
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.leaving));
    // It goes by what was there before, also when there was nothing.
    effect(() => void this.shape());
  }

  pointAt(isThere: boolean): void {
    clearTimeout(this.leaving);
    if (isThere) this.pointedAt.set(true);
    else this.leaving = setTimeout(() => this.pointedAt.set(false), leftAfterMsecs());
  }

  enter(id: string): void {
    this.entered = id;
  }

  /** Rather than at a line. */
  get isPointedAtTop(): boolean {
    return this.entered === this.shape().top;
  }

  /** It lies beside the cards. */
  holdFor(menuOpen: boolean): void {
    this.menuOpen.set(menuOpen);
    this.pointAt(true);
    if (!menuOpen) this.pointAt(false);
  }

  /**
   * A card with which something is open, but folded since the user has turned to another one, comes to the top again with
   * what they open there. Answers whether it is what was open already.
   */
  unfold(call: Call, panel: string): boolean {
    const card = this.cards().find(({ calls }) => calls.includes(call));
    if (!card || this.isAtTop(card.id) || !this.isOpen(card)) return false;
    const turn = `panel ${card.id}` as const;
    this.turnedTo.update((turns) => [...turns.filter((one) => one !== turn), turn]);
    return this.places.panelOf(call, 'Card') === panel;
  }

  isAtTop(id: string): boolean {
    return this.shape().top === id;
  }

  isLarge(id: string): boolean {
    return this.isAtTop(id) && this.shape().isLarge;
  }

  /** In a card; without any tools, all of them wait behind "more". */
  roomOf(id: string): Room {
    return this.isLarge(id) ? this.room() : { tools: 0, company: false };
  }

  /** All other tools of the large card are cut off. Before it has none, the company goes. */
  showTools(tools: number): void {
    this.room.update(({ company }) =>
      tools || !company ? { tools, company } : { tools: mostTools, company: false },
    );
  }

  /** From above, with the messages at 1; nothing for what has no room. */
  placeOf(id: string): number | undefined {
    if (this.isAtTop(id)) return 0;
    const { lines } = this.shape();
    // Where the column grows with them, a new one comes last, as all others would move.
    const line = (this.height() ? lines : lines.toReversed()).indexOf(id);
    return line < 0 ? undefined : line + 2;
  }

  private arrange(cards: readonly CallCard[], leads?: string): Shape {
    const [first] = cards.toSorted((a, b) => this.rankOf(a) - this.rankOf(b));
    const top = leads ?? first?.id;
    const others = cards.filter(({ id }) => id !== top).toReversed();
    const lines = this.hasRoomBeside(others.length) ? others : others.filter((card) => !isOver(card));
    return { top, isLarge: this.hasRoomBeside(lines.length), lines: lines.map(({ id }) => id) };
  }

  private readonly isOpen = (card: CallCard) => this.places.isOpen(card);

  /** Of the field that has the keyboard. */
  private writtenTurn(): Turn | undefined {
    const { activeElement } = document;
    const { call } = activeElement?.closest<HTMLElement>('[data-call]')?.dataset ?? {};
    const card = this.cards().find(({ calls }) => calls.some(({ callId }) => callId === call));
    return card && FocusHelper.isTextField(activeElement) ? `panel ${card.id}` : undefined;
  }

  private rankOf({ calls, first }: CallCard): number {
    const call = ownConferenceCall(calls) ?? first;
    if (this.transfers.isTarget(call)) return 3;
    return { Open: 0, Ringing: this.begins(call) ? 1 : 2, Hold: 3, Ended: 4 }[call.state];
  }

  /** Whom the user calls or answers has the buttons of a talk at once. */
  private begins(call: Call): boolean {
    return call.personalCallDirection === 'Source' || this.actions.isAnswering(call);
  }

  /** For a large card with so many rows of buttons, beside so many lines, some of which don't get lower. */
  private hasRoomBeside(lines: number, rows = 0, high = 0): boolean {
    const { line, lowLine, large, tools, notice, gap } = sizes;
    const beside = lines * (gap + lowLine) + high * (line - lowLine);
    const needed = large + rows * tools + beside + (this.hasProblem() ? gap + notice : 0);
    return (this.height() ?? Infinity) >= needed * rem();
  }
}

const isOver = ({ calls }: CallCard) => calls.every(({ state }: Call) => state === 'Ended');
