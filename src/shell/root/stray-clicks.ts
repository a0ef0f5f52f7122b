import { controls } from '#ui/frame/shared/controls';

/** The second click would undo at once what the first one has done. */
const undoes =
  '[aria-haspopup="menu"], [aria-haspopup="listbox"], button[aria-expanded], button[aria-pressed]';

/**
 * Many people double-click everything. What the first click brings under the pointer was not aimed at, so it gets none of
 * the clicks that follow: they would call a colleague, or hang up.
 */
export function dropStrayClicks(page: EventTarget = window): void {
  let aimedAt: Element | undefined;
  const listen = (event: Event) => {
    // 0 is the keyboard's; only the browser knows how quickly clicks have to follow each other on this system.
    const { detail } = event as MouseEvent;
    if (!detail) return;
    const control = controlOf(event);
    if (detail === 1) aimedAt = control;
    else if (control !== aimedAt || control?.matches(undoes)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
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
