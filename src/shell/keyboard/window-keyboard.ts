import { DestroyRef, Injectable, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { EarlyKeys } from './early-keys';
import { followGone } from './gone';

const { isTextField } = FocusHelper;

/** Whoever presses these goes elsewhere on purpose. */
const leavingKeys = /^(Escape|Tab|F\d+)$/;

const writes = (target: EventTarget | null) =>
  isTextField(target) || (target instanceof Element && !!target.closest('[contenteditable=true]'));

/** Whatever shows a call marks itself as `data-call`. */
const fronts = '[data-call], [data-area^="Popup"], [data-area="Navigation"], .cdk-overlay-container, dialog';

/** The call, popup or menu that has the keyboard: letters typed there never reach the page behind it. */
export const frontOf = (element: Element | null) => element?.closest<HTMLElement>(fronts) ?? undefined;

/**
 * Who has the keyboard, and who gets it next. These rules hold for the whole window:
 *
 * 1. Letters typed outside a field belong to the innermost popup, menu or call around the keyboard: to its own field, or
 *    to nobody. Only from the page itself do they reach the list, the message or the search: `TypeToSearch`.
 * 2. Whoever presses something that opens has decided: what they type next waits for the field that is coming, `waitFor`.
 *    What opens by itself takes the keyboard from nobody who writes or has gone on: `offer`, `watch`.
 * 3. The mouse on a button of a call leaves the keyboard in the field in which one writes: `keepField`.
 * 4. What goes away hands the keyboard to what takes its place, else to its neighbour, never to nobody: `followGone`.
 * 5. When a field goes away while somebody writes there, the rest of their words reaches no other field. Enter has
 *    finished them: `isLost`.
 */
@Injectable()
export class KeyboardRules extends WindowKeyboard {
  private readonly early = new EarlyKeys();
  /** Where somebody writes and has not finished. */
  private field: EventTarget | undefined;
  /** In which one writes while the mouse is at a call; a menu of the call would give the keyboard to its button. */
  private kept: HTMLElement | undefined;
  /** The last thing that somebody did was to press something, not to write. */
  private hasDecided = false;
  /** How often somebody wrote, or led the keyboard somewhere. */
  private moves = 0;
  private isKeyPressed = false;

  constructor() {
    super();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener('keydown', (event) => this.pressed(event), options);
    window.addEventListener('input', ({ target }) => this.wrote(target), options);
    window.addEventListener('focusin', ({ target }) => this.arrived(target), options);
    window.addEventListener('pointerdown', ({ target }) => this.pointed(target), options);
    window.addEventListener('mousedown', (event) => this.keepField(event), options);
    followGone(this, listening.signal);
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  /** What one goes on writing was meant for that field only. */
  get isLost(): boolean {
    return this.field instanceof Node && !this.field.isConnected;
  }

  waitFor(opening: Promise<unknown>): void {
    if (this.hasDecided) this.early.waitFor(opening);
  }

  offer(to: HTMLElement | null | undefined): void {
    const isTaken = writes(document.activeElement) && !this.hasDecided;
    // A touched text field would open the keyboard over half the window.
    if (!isTaken && !PlatformInfo.isTouch()) to?.focus({ preventScroll: true });
  }

  /** Tells later whether the keyboard is still free: whoever uses it meanwhile goes on where they are. */
  watch(): () => boolean {
    const { moves } = this;
    return () => this.moves === moves;
  }

  private pressed(event: KeyboardEvent): void {
    if (this.early.keep(event)) return;
    this.kept = undefined;
    const { altKey, ctrlKey, key, metaKey, target } = event;
    const isEnter = key === 'Enter';
    // A new line in a text of several tells that it goes on.
    if ((isEnter && writes(target)) || leavingKeys.test(key) || altKey || ctrlKey || metaKey)
      this.field = undefined;
    const presses = isEnter || key === ' ';
    const isText = writes(target) && !(isEnter && target instanceof HTMLInputElement);
    this.hasDecided = presses && !isText;
    // What another key leads to at once, such as the next control, is where the person wants to be.
    if (presses || this.isKeyPressed) return;
    this.isKeyPressed = true;
    setTimeout(() => {
      this.isKeyPressed = false;
    });
  }

  private wrote(target: EventTarget | null): void {
    if (isTextField(target)) this.field = target;
    this.hasDecided = false;
    this.moves += 1;
  }

  private arrived(target: EventTarget | null): void {
    if (isTextField(target)) {
      this.field = target;
      this.early.fieldArrived();
    } else if (!this.isLost) this.field = undefined;
    if (target instanceof Element && target.closest('[data-call]') && !writes(target)) this.kept?.focus();
    if (this.isKeyPressed) this.moves += 1;
  }

  private pointed(target: EventTarget | null): void {
    this.early.drop();
    this.field = undefined;
    this.hasDecided = !writes(target);
  }

  private keepField(event: MouseEvent): void {
    const [at, target] = [document.activeElement, event.target as Element];
    const front = frontOf(target);
    const isOfCall = !!front?.matches('[data-call]') && !!target.closest('button');
    if (isOfCall && writes(at)) {
      event.preventDefault();
      this.kept = at as HTMLElement;
    } else if (!front?.matches('.cdk-overlay-container')) this.kept = undefined;
  }
}
