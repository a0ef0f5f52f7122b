import { Component, computed, ElementRef, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { TranslateService } from '#foundation/contract/texts';
import { LogoutService } from '#host/contract/logout';
import type { AppNotification } from '#ui/frame/contract/notification';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectAim } from '#ui/widgets/aim';
import { type Card, shownOf, withHeld } from '../area/cards';
import { NotificationComponent } from '../area/notification.component';
import { messageReader } from '../area/read-message';
import { displayedHere } from '../shared/displayed-here';

/** Whoever stays with a message for so long has read it; others only pass by on their way. */
const readMsecs = 2000;

/** It says what went wrong, maybe with what was just pressed. */
export const isProblem = ({ notificationType: type }: AppNotification) => type === 'Error' || type === 'Warn';

/** The notifications of this moment, one below the other. */
@Component({
  selector: 'notification-toasts',
  imports: [NotificationComponent],
  host: { class: 'stack', '(focusout)': 'leave($event)' },
  template: `
    @for (card of cards(); track card.key) {
      <notification-item
        [notification]="card.latest"
        [earlier]="card.earlier"
        [unfolded]="unfolded()"
        (pointerenter)="attend({ pointer: card.key })"
        (pointermove)="seen.set(card.latest)"
        (pointerleave)="attend({ pointer: undefined })"
        (focusin)="attend({ keyboard: card.key }); seen.set(card.latest)"
        (answerChange)="keep(card, !!$event)"
        (done)="end(card)"
      />
    }
  `,
  styles: `
    /* What lies between them stays in reach. */
    notification-item { flex: none; width: 100%; pointer-events: auto; }
  `,
})
export class NotificationToastsComponent {
  /** Where one that grew would move away from the pointer, it is as high as it gets. */
  readonly unfolded = input(false);
  /** Somebody aims at something that would move. */
  readonly waits = input(false);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly displayed = displayedHere();
  private readonly chat = inject(ChatService, { optional: true });
  private readonly deleted = this.chat && dataEventToSignal(this.chat.deletedMessages);
  /** The cards that the user is at; whoever types is not disturbed by where the pointer goes. */
  private at: { readonly pointer?: string; readonly keyboard?: string } = {};
  /** Those above that card, and the card itself. */
  private readonly held = signal<readonly Card[]>([], { equal: EqualityHelper.equals });
  /** With an answer that waits to be sent. */
  private readonly answered = signal<readonly Card[]>([], { equal: EqualityHelper.equals });
  private readonly latest = computed(() => {
    const cards = withHeld(this.displayed().notifications, this.held(), this.answered(), this.deleted?.());
    // There may be room for one only.
    return cards.toSorted((a, b) => Number(isProblem(b.latest)) - Number(isProblem(a.latest)));
  });
  private readonly aim = injectAim(this.element);
  /** Where somebody aims at a button, all stays as it is, and what is new comes below. */
  readonly cards = linkedSignal<
    { readonly latest: readonly Card[]; readonly isAim: boolean; readonly waits: boolean },
    readonly Card[]
  >({
    source: () => ({ latest: this.latest(), isAim: !!this.aim(), waits: this.waits() }),
    computation: ({ latest, isAim, waits }, last) => {
      if (!last || !(isAim || waits)) return latest;
      if (waits) return last.value;
      const known = new Set([...last.source.latest, ...last.value].map(({ key }) => key));
      return [...last.value, ...latest.filter(({ key }) => !known.has(key))];
    },
  });
  private readonly attended = computed(() => this.held().at(-1));
  /** Below a pointer at rest, a message may come up while nobody is there. */
  protected readonly seen = signal<AppNotification | undefined>(undefined);

  constructor() {
    // What they say meanwhile stays there, too.
    effect(() => {
      const cards = this.cards();
      for (const kept of [this.held, this.answered]) {
        const keys = kept().map(({ key }) => key);
        kept.set(cards.filter(({ key }) => keys.includes(key)));
      }
    });
    const logout = inject(LogoutService, { optional: true });
    const texts = inject(TranslateService);
    const hasAnswer = computed(() => this.answered().length > 0);
    effect((onCleanup) => {
      if (logout && hasAnswer())
        onCleanup(logout.preventLogout(texts.getTranslation('logoutConfirmation.answer')));
    });
    const read = messageReader();
    effect((onCleanup) => {
      const card = this.attended();
      if (card?.latest.notificationType !== 'ChatMessage' || this.seen()?.id !== card.latest.id) return;
      const messages = shownOf(card).flatMap(({ chatInfo }) => chatInfo ?? []);
      onCleanup(systemClock.after(readMsecs, () => read(...messages)));
    });
  }

  protected attend(change: typeof this.at): void {
    this.at = { ...this.at, ...change };
    const key = this.at.keyboard ?? this.at.pointer;
    const cards = this.cards();
    this.held.set(cards.slice(0, cards.findIndex((card) => card.key === key) + 1));
  }

  /** On the way from one control to the next, the keyboard is nowhere for a moment. */
  protected leave({ relatedTarget }: FocusEvent): void {
    if (!this.element.contains(relatedTarget as Node | null)) this.attend({ keyboard: undefined });
  }

  protected keep(card: Card, hasAnswer: boolean): void {
    const others = this.answered().filter(({ key }) => key !== card.key);
    this.answered.set(hasAnswer ? [...others, card] : others);
  }

  /** One whose time is over while the user is at another keeps its place as well. */
  protected end(card: Card): void {
    this.keep(card, false);
    const { key } = card;
    // A finger that has touched its button may touch the next one.
    if (this.aim()) this.cards.update((cards) => cards.filter((other) => other.key !== key));
    const { pointer, keyboard } = this.at;
    if (key !== pointer && key !== keyboard) return;
    this.held.update((held) => held.filter((card) => card.key !== key));
    this.attend({
      pointer: pointer === key ? undefined : pointer,
      keyboard: keyboard === key ? undefined : keyboard,
    });
  }
}
