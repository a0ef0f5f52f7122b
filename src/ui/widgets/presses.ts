import { getLogger } from '#foundation/contract/logging';
import { buttons } from '#ui/frame/shared/controls';
import { isPressed } from './own-doing';

const log = getLogger('Presses');

/** So long, a hand still presses what it has aimed at before others changed it. */
const momentMsecs = 800;
/** Until what is new has found its place. */
const drawnMsecs = 40;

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
 * To be called just before others bring, move or take away calls or messages: for a moment, whoever presses where they could
 * press something before presses nothing else. Where there was nothing to press, all works at once.
 */
export function expectChange(): void {
  if (isPressed()) return;
  const all = Array.from(document.querySelectorAll(buttons), (control) => ({
    // The button of a row fills it.
    box: (control.matches('.row-main')
      ? (control.closest('.row') ?? control)
      : control
    ).getBoundingClientRect(),
    control,
  }));
  const before = all.filter(({ box, control }) => box.width && controlAt(box) === control);
  setTimeout(() => {
    for (const { box, control } of before) {
      const now = controlAt(box);
      if (now !== control) cover(box, now, control);
    }
  }, drawnMsecs);
}

const controlAt = ({ left, top, width, height }: DOMRectReadOnly): Control =>
  document.elementFromPoint(left + width / 2, top + height / 2)?.closest(buttons);

function cover({ left, top, width, height }: DOMRectReadOnly, control: Control, meant: Control): void {
  const element = document.body.appendChild(document.createElement('div'));
  element.className = 'covers';
  // In shares of the window, which may be zoomed.
  const across = (length: number) => `${(100 * length) / innerWidth}%`;
  const down = (length: number) => `${(100 * length) / innerHeight}%`;
  const place = { left: across(left), top: down(top), width: across(width), height: down(height) };
  Object.assign(element.style, place);
  for (const type of ['mousedown', 'click'])
    element.addEventListener(type, (event) =>
      takePress(event, control, meant, 'others have just changed it'),
    );
  element.animate([], momentMsecs).onfinish = () => element.remove();
}
