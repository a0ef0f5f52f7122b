import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { buttons } from '#ui/frame/shared/controls';
import { isPressed } from './own-doing';

const log = getLogger('Presses');

/** So long, a hand still presses what it has aimed at before others changed it. Quick answers come soon after. */
const momentMsecs = 500;
/** Until what is new has found its place, however slow the machine. */
const framesUntilDrawn = 3;
/** What others bring. */
const cards = '[data-stays-in-sight], notification-item';
/** Rows of tables, too, of which each opens something. */
const targets = `${buttons}, tr[tabindex]`;

type Control = Element | null | undefined;

/** Whatever takes a press from a control does it here, and the log says from which, in whose place, and why. */
export function takePress(event: Event, control: Control, meant: Control, why: string): void {
  event.preventDefault();
  event.stopImmediatePropagation();
  if (event.type === 'click') log.i(`No press for ${nameOf(control)} in place of ${nameOf(meant)}: ${why}`)();
}

/** Without its words, which may be somebody's message. */
const nameOf = (control: Control) =>
  control
    ? [control.localName, ...control.classList, control.querySelector('.icon')?.classList[1]].join('.')
    : 'nothing';

/**
 * To be called just before others bring, move or take away calls or messages in a place. For a moment, what comes over another
 * control takes no click that was meant for that one; where there was nothing to press, it works at once. A finger aims before
 * it is seen, so it presses nothing else, either, where something has moved or gone. What comes right after an own press is
 * mostly its answer, but never somebody who calls.
 */
export function expectChange(place: Element): void {
  // Calls and messages have two columns, of which one is in sight.
  if (document.hidden || !place.checkVisibility()) return;
  const isOwn = isPressed();
  const { left, width } = place.getBoundingClientRect();
  const column = new DOMRectReadOnly(left, 0, width, innerHeight);
  const known = new Set(document.querySelectorAll(`${cards}, :is(${cards}) :is(${buttons})`));
  const before = Array.from(document.querySelectorAll(targets), (control) => {
    // The button of a row fills it.
    const whole = (control.matches('.row-main') && control.closest('.row')) || control;
    return { box: overlap(whole.getBoundingClientRect(), column), control };
  }).filter(
    ({ box, control }) => box.width > 0 && box.height > 0 && elementAt(box)?.closest(targets) === control,
  );
  afterFrames(framesUntilDrawn, () => {
    for (const { box, control: meant } of before) {
      const element = elementAt(box);
      const [card, control] = [element?.closest(cards), element?.closest(targets)];
      const isNew = card && !(known.has(card) && known.has(control ?? card));
      const isCaller = card && !known.has(card) && card.querySelector('[role=alert]');
      // What is still in sight of a control works.
      if (control !== meant && (isOwn ? isCaller : isNew || PlatformInfo.isTouch()))
        cover(card ? overlap(box, card.getBoundingClientRect()) : box, meant);
    }
  });
}

const afterFrames = (count: number, then: () => void): void =>
  void requestAnimationFrame(() => (count > 1 ? afterFrames(count - 1, then) : then()));

const elementAt = ({ left, top, width, height }: DOMRectReadOnly) =>
  document.elementFromPoint(left + width / 2, top + height / 2);

function overlap(one: DOMRectReadOnly, other: DOMRectReadOnly): DOMRectReadOnly {
  const [left, top] = [Math.max(one.left, other.left), Math.max(one.top, other.top)];
  const [right, bottom] = [Math.min(one.right, other.right), Math.min(one.bottom, other.bottom)];
  return new DOMRectReadOnly(left, top, right - left, bottom - top);
}

function cover({ left, top, width, height }: DOMRectReadOnly, meant: Control): void {
  const element = document.body.appendChild(document.createElement('div'));
  element.className = 'covers';
  // In shares of the window, which may be zoomed.
  const across = (length: number) => `${(100 * length) / innerWidth}%`;
  const down = (length: number) => `${(100 * length) / innerHeight}%`;
  const place = { left: across(left), top: down(top), width: across(width), height: down(height) };
  Object.assign(element.style, place);
  const take = (event: MouseEvent) => {
    const below = document
      .elementsFromPoint(event.clientX, event.clientY)
      .find((one) => !one.matches('.covers'));
    takePress(event, below?.closest(buttons), meant, 'others have just changed it');
  };
  for (const type of ['mousedown', 'click'] as const) element.addEventListener(type, take);
  element.animate([], momentMsecs).onfinish = () => element.remove();
}
