import { DestroyRef, Injectable, inject } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { type InputSelectable, WindowKeyboard } from '#ui/frame/contract/keyboard';
import { controls } from '#ui/frame/shared/controls';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { EarlyKeys } from './early-keys';
import { isLetter, isPrintable } from './key-bind';
import {
  canTake,
  closeMenu,
  forms,
  frontOf,
  fronts,
  isAside,
  isBeside,
  isOwnButton,
  isSpace,
  menus,
  notices,
  partsAround,
  popups,
  texts,
  wordsIn,
  writes,
} from './places';

const { isTextField } = FocusHelper;

/** Whoever presses these goes elsewhere on purpose. */
const leavingKeys = /^(Escape|Tab|F\d+)$/;

/** After words that nobody has seen appear, the next key is meant for what is there. */
const pauseMsecs = 2000;
const doubleMsecs = 1000;

/**
 * Who has the keyboard, and who gets it next. These rules hold for the whole window:
 *
 * 1. The mouse on a button of a call or a notice, or beside what one writes, leaves the keyboard where it was; what opens
 *    there takes it, and gives it back, a menu of a call already when one writes on: `press`, `closeMenu`. A field gives it
 *    back only to whoever has finished there, by Enter, Escape or a button of its own: else a colleague would get the rest.
 * 2. When what has the keyboard goes away, is folded or switched off by itself, the innermost part around it that is still
 *    in sight takes it over, where no key does anything: `follow`.
 * 3. Letters typed outside a field go to the only field of the form, call, notice, popup or menu that has the keyboard, or nowhere.
 *    Only from the page itself do they reach the list's search or the message: `TypeToSearch`. Words whose field has gone,
 *    or that never had one, reach nothing at all until one pauses, and no message until one does something else: `isLost`.
 * 4. Whoever has asked for a field gets it, with all letters that follow: `waitFor`. What opens by itself takes the keyboard
 *    from nobody who writes or has gone on: `offer`, `watch`.
 */
@Injectable()
export class KeyboardRules extends WindowKeyboard {
  private readonly early = new EarlyKeys();
  /** What somebody uses, and the parts around it, the innermost first. */
  private used: HTMLElement | undefined;
  private around: readonly HTMLElement[] = [];
  /** Which of them, or which popup, has the keyboard, while nothing in it does. */
  private part: HTMLElement | undefined;
  /** Where they go on after a call or a notice. */
  private before: HTMLElement | undefined;
  /** Where they go on after a menu, while one is open. */
  private behindMenu: HTMLElement | undefined;
  /** When they last wrote, unless they have finished since. */
  private wroteAt: number | undefined;
  /** The last thing that they did, if it was Enter in a field. */
  private entered: KeyboardEvent | undefined;
  /** The last thing that they did was to press something, not to write. */
  private hasDecided = false;
  /** How often they wrote, or led the keyboard somewhere. */
  private moves = 0;

  constructor() {
    super();
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    window.addEventListener('keydown', (event) => this.type(event), options);
    window.addEventListener('input', ({ target }) => this.wrote(target), options);
    window.addEventListener('focusin', ({ target }) => this.arrive(target as HTMLElement), options);
    // A touched text field would open the keyboard over half the window; whoever presses a key has another one.
    const follow = () => PlatformInfo.isTouch() || this.follow();
    window.addEventListener('focusout', () => requestAnimationFrame(follow), options);
    window.addEventListener('mousedown', (event) => this.press(event), options);
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  isFree(): boolean {
    // The next key may lead to a field.
    const isKept = isTextField(this.used) && canTake(this.used);
    return this.isNowhere() && !this.isLost() && !isKept;
  }

  waitFor(opening: Promise<unknown> = Promise.resolve()): void {
    if (this.hasDecided) this.early.waitFor(opening);
  }

  offer(to: HTMLElement | null | undefined): void {
    const isInField = isTextField(document.activeElement);
    // Such as a note whose call stands elsewhere by now.
    const isSame = !!wordsIn(to) && wordsIn(to) === wordsIn(this.used);
    if (this.hasDecided || isSame || (!isInField && !this.isLost())) this.give(to);
  }

  give(to: HTMLElement | null | undefined): void {
    if (!to) return;
    if (isTextField(document.activeElement) || !PlatformInfo.isTouch()) to.focus({ preventScroll: true });
    else {
      this.release();
      this.used = to;
    }
  }

  release(): void {
    this.used = undefined;
    this.wroteAt = undefined;
    (document.activeElement as HTMLElement | null)?.blur();
  }

  watch(): () => boolean {
    const { moves } = this;
    return () => this.moves === moves;
  }

  /** The form, call, notice, popup or menu that somebody uses: letters typed there never reach the page around it. */
  front(): HTMLElement | undefined {
    const at = this.isNowhere() && this.used?.isConnected ? this.used : document.activeElement;
    const front = at?.closest<HTMLElement>(`${forms}, ${fronts}`) ?? undefined;
    // A click beside the buttons of a call leads nobody there.
    return this.used || !front?.matches(notices) ? front : undefined;
  }

  openByKey(opening: Promise<unknown>): void {
    this.hasDecided = true;
    this.waitFor(opening);
  }

  /** Where the field has to open first, the letter that leads there waits for it, as those after it do. */
  leadTo(field: InputSelectable, letter: KeyboardEvent): void {
    this.hasDecided = true;
    field.selectInputField();
    if (!isTextField(document.activeElement)) this.early.keep(letter);
  }

  /** Whoever answers a call in the middle of words goes on with them, in a popup, too. */
  goesOnWriting(pressed: Element): boolean {
    return isAside(pressed) && isTextField(document.activeElement);
  }

  /** Somebody writes where there is no field, and goes on with the next word. */
  wroteNowhere(): void {
    this.wroteAt = performance.now();
  }

  /** In the middle of words whose field has gone. */
  isLost(): boolean {
    return this.wroteAt !== undefined && !isTextField(document.activeElement);
  }

  private isNowhere(): boolean {
    const { activeElement } = document;
    return !activeElement || activeElement === document.body || activeElement === this.part;
  }

  private follow(): void {
    const { before, used } = this;
    if (!used || !this.isNowhere()) return;
    // It was only moved, or switched off for a moment.
    if (canTake(used)) used.focus({ preventScroll: true });
    else if (before && canTake(before) && this.wroteAt === undefined) this.giveBack(before);
    else {
      const part = this.around.find(canTake);
      if (!part) return;
      this.part = part;
      // It stays, so that the keyboard can come back.
      if (!part.hasAttribute('tabindex')) part.tabIndex = -1;
      part.focus({ preventScroll: true });
    }
  }

  private giveBack(to: HTMLElement): void {
    if (to === document.body) this.release();
    else to.focus({ preventScroll: true });
  }

  private type(event: KeyboardEvent): void {
    delete document.documentElement.dataset.pressed;
    // It belongs to an input method, as the Enter does that confirms a Japanese word; that of phones has a code of its own.
    if (event.isComposing && event.keyCode === 229) {
      event.stopImmediatePropagation();
      return;
    }
    if (this.early.keep(event)) return;
    const { altKey, ctrlKey, key, metaKey, target, timeStamp } = event;
    const isPause = timeStamp - (this.wroteAt ?? 0) > pauseMsecs;
    // Whoever has opened a call's menu by mouse and writes on has only looked: the next blank chooses nothing there.
    if (this.isLost() && !isPause && (isLetter(event) || key === ' ')) closeMenu();
    this.follow();
    if (!frontOf(document.activeElement)) {
      // The next word, after a click on an empty place; letters find their way.
      if (key === ' ' && this.before) this.giveBack(this.before);
      this.before = undefined;
    }
    const isInField = isTextField(document.activeElement);
    const isEnter = key === 'Enter';
    const [leaves, isArrow] = [leavingKeys.test(key), key.startsWith('Arrow')];
    if (leaves || isArrow) this.moves += 1;
    // After a pause, a key on a button is meant for that.
    const isMeant = isArrow || altKey || ctrlKey || metaKey || (isPause && !this.isNowhere());
    if (leaves || (isMeant && !isInField)) this.wroteAt = undefined;
    const isRest = this.isLost() && !isPause && (isEnter || isPrintable(event));
    if (isRest || this.isSecondEnter(event)) {
      event.preventDefault();
      event.stopImmediatePropagation();
      if (isLetter(event)) this.wroteAt = timeStamp;
      return;
    }
    // A new line in a text of several tells that it goes on.
    if (isEnter) this.wroteAt = undefined;
    this.entered = isEnter && isInField ? event : undefined;
    const isOfText = isInField && !(isEnter && target instanceof HTMLInputElement);
    this.hasDecided = (isEnter || key === ' ') && !isOfText;
  }

  /** Whoever presses Enter twice at the end of a note means the note, and not the message behind it. */
  private isSecondEnter({ key, target, timeStamp }: KeyboardEvent): boolean {
    const { entered } = this;
    const isElsewhere = !!entered && entered.target !== target && isTextField(document.activeElement);
    return key === 'Enter' && isElsewhere && timeStamp - entered.timeStamp < doubleMsecs;
  }

  private wrote(target: EventTarget | null): void {
    if (isTextField(target)) this.wroteAt = performance.now();
    this.entered = undefined;
    this.hasDecided = false;
    this.moves += 1;
  }

  private arrive(target: HTMLElement): void {
    if (target === this.part) return;
    const { behindMenu, used } = this;
    const isInMenu = !!target.closest(menus);
    this.used = target;
    // What opened a menu may be gone when that closes.
    this.around = [...new Set([...partsAround(target), ...(isInMenu ? this.around : [])])];
    this.behindMenu = isInMenu ? (behindMenu ?? used ?? document.body) : undefined;
    this.part = undefined;
    if (!target.closest('[role=menu]')) this.wroteAt = isTextField(target) ? performance.now() : undefined;
    if (!behindMenu || isInMenu || isTextField(target)) return;
    // Menus give it to their button.
    const isUsed = isTextField(behindMenu) || !!frontOf(target)?.contains(behindMenu);
    const to = isUsed ? behindMenu : this.before;
    if (to && canTake(to)) this.giveBack(to);
  }

  private press(event: MouseEvent): void {
    document.documentElement.dataset.pressed = '';
    const target = event.target as Element;
    const at = document.activeElement as HTMLElement;
    this.early.drop();
    this.entered = undefined;
    // A click beside a menu only closes it.
    const words = at.closest(menus) ? this.behindMenu : this.wroteAt !== undefined && isTextField(at) && at;
    const isOfCall = isAside(target);
    const goesOn = isOfCall && (isTextField(at) || this.isLost()) && !isOwnButton(target, at);
    this.wroteAt = goesOn ? event.timeStamp : undefined;
    this.hasDecided = !writes(target);
    if (!this.hasDecided) this.moves += 1;
    if (isOfCall || isBeside(event, at)) {
      event.preventDefault();
      if (!at.closest(`${notices}, ${menus}`)) this.before = at;
      return;
    }
    const front = frontOf(target);
    if (!front) this.before = undefined;
    const control = target.closest<HTMLElement>(controls);
    const isEmpty = !control || isSpace(control);
    if (words && !front && (isEmpty || control.matches(texts))) this.before = words;
    if (!isEmpty) return;
    // A click beside all controls lets go of the last one, and stays in a form or a popup, but not in a call.
    this.used = target.closest<HTMLElement>(forms) ?? undefined;
    this.part = front?.matches(popups) ? front : (control ?? undefined);
    if (this.part) this.part.tabIndex = -1;
    // What was to open there in the moment in which the call ended would have had a field for the next words.
    if (target.closest('.is-over')) this.wroteAt = event.timeStamp;
  }
}
