import { computed, DestroyRef, Injectable, inject, linkedSignal, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { CallControlMenu } from './call-control-menu';
import { CallPlaces } from './call-places';

/** How many buttons a call has at most, with the one that leads to the others. */
export const mostTools = 8;
/** On the way from one card to the next, the pointer is beside both. */
const leftAfterMsecs = 700;

/** A card with buttons that could stand behind "more". */
interface Foldable {
  readonly id: string;
  readonly rings: boolean;
  /** What the user has pressed shows in it, too. */
  readonly look: string;
}

/** A row of buttons that a card has put away. */
interface Fold {
  readonly id: string;
  readonly rings: boolean;
  /** How high all cards were, and what is known to be saved once they have been drawn again. */
  readonly before: number;
  readonly saved?: number;
}

/**
 * The cards of the user's calls, floating over the window or in the column "Notifications". What holds in both places:
 *
 * - They stand in the order in which calls and conferences have begun. What is new comes below.
 * - While the pointer is there, nothing moves: what is over keeps its place, and only what is pressed changes a card. Whoever
 *   types is not at the pointer.
 * - No button lies over another. Cards that have no room put their buttons behind "more", row by row, and take one line in
 *   the end; callers do so before a talk, the latest first. What counts is how high they really are.
 */
@Injectable()
export class CardList {
  private readonly places = inject(CallPlaces);
  private readonly actions = inject(CallControlMenu);
  private readonly displayed = displayedHere();
  private readonly now = computed(() =>
    this.displayed().calls.filter((call) => this.places.placeOf(call) === 'Card'),
  );

  private readonly pointedAt = signal(false);
  private leaving?: ReturnType<typeof setTimeout>;
  /** What is over goes nevertheless when there is nothing else that would take its place. */
  readonly steady = computed(() => {
    const isUsed =
      this.now().some(({ state }) => state !== 'Ended') || !!this.displayed().notifications.length;
    return this.pointedAt() && isUsed;
  });
  readonly calls = this.places.keepUsed(this.now, 'Card', this.steady);
  /** Something went wrong, maybe with what was just pressed. */
  readonly hasProblem = computed(() =>
    this.displayed().notifications.some(({ notificationType: type }) => type === 'Error' || type === 'Warn'),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.leaving));
  }

  pointAt(isThere: boolean): void {
    clearTimeout(this.leaving);
    if (isThere) this.pointedAt.set(true);
    else this.leaving = setTimeout(() => this.pointedAt.set(false), leftAfterMsecs);
  }

  /** Wherever the pointer rests meanwhile, whoever calls has to be in sight of the field. */
  type(): void {
    this.pointedAt.set(false);
  }

  private readonly foldable = computed((): readonly Foldable[] =>
    this.places.cardsOf(this.calls()).flatMap(({ id, calls }) => {
      const begins = (call: Call) => call.state === 'Open' || this.actions.isAnswering(call);
      const rings = !calls.some(begins);
      if (rings && !calls.some(({ state }) => state === 'Ringing')) return [];
      return { id, rings, look: [id, rings, ...calls.map((call) => this.places.panelOf(call))].join() };
    }),
  );
  /** Whoever rings while the user writes, or while another has rung for longer, takes no more room than they need. */
  private readonly brief = linkedSignal<
    { readonly rings: readonly string[]; readonly all: boolean; readonly steady: boolean },
    readonly string[]
  >({
    source: () => ({
      rings: this.foldable().flatMap(({ id, rings }) => (rings ? id : [])),
      all: this.places.fields() > 0 || this.places.inWay(),
      steady: this.steady(),
    }),
    computation: ({ all, rings, steady }, last) =>
      rings.filter((id, i) =>
        steady && last?.source.rings.includes(id) ? last.value.includes(id) : all || i > 0,
      ),
  });

  private readonly folds = signal<readonly Fold[]>([]);
  /** How many buttons stand in a row. */
  private readonly columns = signal(4);
  /** As the pointer has found them. */
  private found: readonly string[] = [];

  /** For how many buttons the card of a call or a conference has room; one without any takes a line. */
  toolsOf(id: string): number {
    const card = this.foldable().find((one) => one.id === id);
    if (!card) return mostTools;
    if (this.brief().includes(id)) return 0;
    const folds = this.folds().filter((fold) => isOf(fold, card)).length;
    if (!folds) return mostTools;
    return card.rings ? 0 : Math.max(0, Math.ceil(mostTools / this.columns()) - folds) * this.columns();
  }

  /** By how much the cards would be higher with all their buttons. */
  readonly saved = computed(() => this.folds().reduce((sum, { saved = 0 }) => sum + saved, 0));

  /** How high the cards are as they stand. */
  measure(element: Element): number {
    const height = element.clientHeight;
    const tools = element.querySelector('.call-tools');
    if (tools) this.columns.set(getComputedStyle(tools).gridTemplateColumns.split(' ').length);
    const folds = this.folds().filter((fold) => this.foldable().some((card) => isOf(fold, card)));
    const isKnown = folds.length === this.folds().length && folds.every(({ saved }) => saved !== undefined);
    if (!isKnown)
      this.folds.set(folds.map((fold) => ({ saved: Math.max(0, fold.before - height), ...fold })));
    return height;
  }

  /** One step, after which the cards are drawn and measured again, until it answers false; nobody sees them before. */
  fit(height: number, room: number): boolean {
    const [cards, folds] = [this.foldable(), this.folds()];
    const canFold = ({ id, look }: Foldable) =>
      this.toolsOf(id) > 0 && !(this.steady() && this.found.includes(look));
    const next = height > room ? nextToFold(cards, canFold) : undefined;
    const last = folds.at(-1);
    if (next) this.folds.set([...folds, { id: next.id, rings: next.rings, before: height }]);
    else if (last && !this.steady() && height + (last.saved ?? 0) <= room) this.folds.set(folds.slice(0, -1));
    else {
      this.found = cards.map(({ look }) => look);
      return false;
    }
    return true;
  }
}

const isOf = (fold: Fold, { id, rings }: Foldable) => fold.id === id && fold.rings === rings;

function nextToFold(cards: readonly Foldable[], canFold: (card: Foldable) => boolean): Foldable | undefined {
  const latest = cards.filter(canFold).toReversed();
  const talks = cards.some(({ rings }) => !rings);
  return (talks && latest.find(({ rings }) => rings)) || latest[0];
}
