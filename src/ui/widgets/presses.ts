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
const cards = '[data-stays-in-sight], notification-item, pickup-call-button';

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
 * it is seen, so it presses nothing else, either, where something has moved or gone.
 */
export function expectChange(place: Element): void {
  // Calls and messages have two columns, of which one is in sight.
  if (isPressed() || document.hidden || !place.checkVisibility()) return;
  const before = controlsNear(place);
  const known = new Set(document.querySelectorAll(`${cards}, :is(${cards}) :is(${buttons})`));
  const isStray = (pressed: Element | null, meant: Element) => {
    const [card, control] = [pressed?.closest(cards), pressed?.closest(buttons)];
    const isNew = card && !(known.has(card) && known.has(control ?? card));
    return control !== meant && (isNew || PlatformInfo.isTouch());
  };
  const moment = new AbortController();
  const press = (event: MouseEvent) => {
    const target = event.target as Element;
    // What is still in sight of a control works.
    const covered = before.find(
      ({ box, control }) => isIn(box, event) && isStray(elementAt(box), control) && isStray(target, control),
    );
    // Keys and forms click as well, and aim at no place.
    if (covered && event.detail)
      takePress(event, target.closest(buttons), covered.control, 'others have just changed it');
    // From now on, it is the user who changes things.
    else if (event.type === 'click') moment.abort();
  };
  for (const type of ['mousedown', 'click'] as const)
    window.addEventListener(type, press, { capture: true, signal: moment.signal });
  afterFrames(framesUntilDrawn, () => {
    document.body.animate([], momentMsecs).onfinish = () => moment.abort();
  });
}

const afterFrames = (count: number, then: () => void): void =>
  void requestAnimationFrame(() => (count > 1 ? afterFrames(count - 1, then) : then()));

/** What can be pressed above, in and below a place, and where. */
function controlsNear(place: Element) {
  const { left, right } = place.getBoundingClientRect();
  return Array.from(document.querySelectorAll(buttons), (control) => {
    // The button of a row fills it.
    const filled = control.matches('.row-main') && control.closest('.row');
    return { box: (filled || control).getBoundingClientRect(), control };
  }).filter(({ box, control }) => {
    const isNear = box.width && box.left <= right && box.right >= left;
    return isNear && elementAt(box)?.closest(buttons) === control;
  });
}

const elementAt = ({ left, top, width, height }: DOMRectReadOnly) =>
  document.elementFromPoint(left + width / 2, top + height / 2);

const isIn = ({ left, top, right, bottom }: DOMRectReadOnly, { clientX: x, clientY: y }: MouseEvent) =>
  x >= left && x <= right && y >= top && y <= bottom;
