import { controls } from '#ui/frame/shared/controls';
import { takePress } from '#ui/widgets/presses';

/** The second click would undo at once what the first one has done. */
const undoes =
  '[aria-haspopup="menu"], [aria-haspopup="listbox"], button[aria-expanded], button[aria-pressed]';

/** Whoever closes one notice after another, each of which comes up below the pointer, takes longer than a double click. */
const doubleMsecs = 250;
const closes = (control: Element | undefined) => !!control?.querySelector('.icon-close');

/**
 * Many people double-click everything. What the first click brings under the pointer was not aimed at, so it gets none of
 * the clicks that follow: they would call a colleague, or hang up.
 */
export function dropStrayClicks(page: EventTarget = window): void {
  let aimedAt: Element | undefined;
  let aimedAtMs = 0;
  const listen = (event: Event) => {
    // 0 is the keyboard's; only the browser knows how quickly clicks have to follow each other on this system.
    const { detail, timeStamp } = event as MouseEvent;
    if (!detail) return;
    const control = controlOf(event);
    const closesNext = closes(control) && closes(aimedAt) && timeStamp - aimedAtMs > doubleMsecs;
    if (detail === 1 || (closesNext && event.type === 'mousedown')) {
      aimedAt = control;
      aimedAtMs = timeStamp;
    } else if (control !== aimedAt || control?.matches(undoes))
      takePress(event, control, aimedAt, 'double click');
  };
  for (const type of ['mousedown', 'click', 'dblclick'])
    page.addEventListener(type, listen, { capture: true });
}

function controlOf(event: Event): Element | undefined {
  const control = event.composedPath().find((node) => node instanceof Element && node.matches(controls));
  // A click on a label goes on to its field.
  return control instanceof HTMLLabelElement
    ? (control.control ?? control)
    : (control as Element | undefined);
}
