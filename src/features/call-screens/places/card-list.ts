import { computed, effect, Injectable, inject, linkedSignal, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { isProblem } from '#features/notifications/shared/notification-toasts';
import { EqualityHelper } from '#foundation/contract/equality';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { injectPointedAt } from '#ui/widgets/aim';
import { CallControlMenu } from '../buttons/call-control-menu';
import { ownConferenceCall } from '../conference/conference-members.component';
import { OpenPanels } from '../panels/open-panels';
import { isMissed } from '../shared/call-state';
import { type CallCard, CallPlaces } from './call-places';
import { type Moment, type Order, orderCards } from './card-order';
import { hasRoomBeside, mostTools } from './card-room';
import { CallTransfers } from './transfers';

/** Of whom the user talks to, or is about to, and of whoever rings; see `rankOf`. */
const [rankOfTalk, rankOfCaller] = [1, 2];
type Turn = `${'talk' | 'panel'} ${string}`;

interface Room {
  readonly tools: number;
  readonly company: boolean;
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
 *   Who calls while the pointer is on a message stands in a line below it, and who calls after a talk takes its place, though
 *   the hand still rests where that was hung up.
 */
@Injectable()
export class CardList {
  private readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  private readonly actions = inject(CallControlMenu);
  private readonly transfers = inject(CallTransfers);
  private readonly displayed = displayedHere();
  private readonly now = computed(() =>
    this.displayed().calls.filter((call) => this.places.placeOf(call) === 'Card'),
  );
  /** Of the column, in pixels; unknown where it takes what it needs. */
  readonly height = signal<number | undefined>(undefined);

  private readonly pointedAt = injectPointedAt();
  /** It lies beside the cards. */
  readonly menuOpen = signal(false);
  /** What is over goes when there is nothing else that would take its place. */
  private readonly isUsed = computed(
    () => this.now().some(({ state }) => state !== 'Ended') || !!this.displayed().notifications.length,
  );
  readonly steady = computed(() => (!!this.pointedAt()?.isConnected && this.isUsed()) || this.menuOpen());

  /** Something went wrong, maybe with what was just pressed. An open menu stays. */
  readonly hasProblem = computed(() => !this.menuOpen() && this.displayed().notifications.some(isProblem));

  readonly calls = this.panels.keepUsed(this.now, 'Card', this.steady);
  private readonly cards = computed(() => this.places.cardsOf(this.calls()));
  /** What the user has turned to, with the latest at the end: whom they answer, call or resume, and where they open something. */
  private readonly turnedTo = linkedSignal<readonly Turn[], readonly Turn[]>({
    source: () => {
      const cards = this.cards();
      const talks = cards.filter((card) => this.rankOf(card) <= rankOfTalk);
      return [
        ...talks.map(({ id }): Turn => `talk ${id}`),
        ...cards.filter((card) => this.panels.isOpen(card)).map(({ id }): Turn => `panel ${id}`),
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

  readonly order = linkedSignal<Moment, Order>({
    source: () => ({
      cards: this.cards().map((card) => ({
        id: card.id,
        rank: this.rankOf(card),
        isOver: card.calls.every(({ state }) => state === 'Ended'),
        isOpen: this.panels.isOpen(card),
      })),
      leads: this.turnedTo().at(-1)?.replace(/^\w+ /, '') ?? this.nextCaller(),
      isSteady: this.steady(),
      hasProblem: this.hasProblem(),
      hasRoom: (lines, hasTools) => hasRoomBeside(lines, hasTools, this.hasProblem(), this.height()),
    }),
    computation: (now, last) => orderCards(now, last?.value),
  });

  /** What the room for the buttons of the large card depends on. */
  private readonly surroundings = computed(
    () => {
      const { top, lines } = this.order();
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
    // It goes by what was there before, also when there was nothing.
    effect(() => void this.order());
  }

  /**
   * A card with which something is open, but folded since the user has turned to another one, comes to the top again with
   * what they open there. Answers whether it is what was open already.
   */
  unfold(call: Call, panel: string): boolean {
    const card = this.cards().find(({ calls }) => calls.includes(call));
    if (!card || this.isAtTop(card.id) || !this.panels.isOpen(card)) return false;
    const turn = `panel ${card.id}` as const;
    this.turnedTo.update((turns) => [...turns.filter((one) => one !== turn), turn]);
    return this.panels.panelOf(call, 'Card') === panel;
  }

  isAtTop(id: string): boolean {
    return this.order().top === id;
  }

  isLarge(id: string): boolean {
    return this.isAtTop(id) && this.order().isLarge;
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
    const { lines } = this.order();
    // Where the column grows with them, a new one comes last, as all others would move.
    const line = (this.height() ? lines : lines.toReversed()).indexOf(id);
    return line < 0 ? undefined : line + 2;
  }

  /** Whoever began to ring after the last talk had ended, while the hand still rests where that was hung up. */
  private nextCaller(): string | undefined {
    if (!this.pointedAt()?.matches(':disabled')) return undefined;
    const ends = this.cards().map(({ first }) => (isMissed(first) ? 0 : first.endClientTime));
    const end = Math.max(...ends);
    const isNext = (card: CallCard) => this.rankOf(card) === rankOfCaller && card.first.startClientTime > end;
    return end ? this.cards().find(isNext)?.id : undefined;
  }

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
}
