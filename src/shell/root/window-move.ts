import { getLogger } from '#foundation/contract/logging';
import type { ScreenPoint, WindowManagementService } from '#host/contract/windows';

/** Up to here it is a click of an unsteady hand. */
const clickPixels = 5;
/** What stands in the top bar covers most of it. */
const handles = '.windowDrag, [data-area=TopBar]';
const controls = 'button, a, input, select, textarea, [tabindex], [role=button], [contenteditable]';

const log = getLogger('WindowMove');

interface Start {
  readonly pointer: ScreenPoint;
  readonly width: number;
  /** Where the window was, as soon as the host has told. */
  window?: ScreenPoint;
}

/**
 * Lets people move a window without a system title bar by its top bar and whatever has the class "windowDrag". The
 * system's own way would swallow the clicks there.
 */
export function registerWindowMove(
  windows: Pick<WindowManagementService, 'getWindowPosition' | 'setWindowPosition' | 'toggleMaximizeWindow'>,
  page: EventTarget = window,
): void {
  let start: Start | undefined;
  let moved = false;

  const down = (event: PointerEvent) => {
    if (event.buttons !== 1 || !dragAllowed(event)) return;
    const begun: Start = { pointer: { x: event.screenX, y: event.screenY }, width: innerWidth };
    start = begun;
    moved = false;
    windows.getWindowPosition().then(
      (position) => {
        begun.window = position;
      },
      (error) => log.reason('Asking for the place of the window', error)(),
    );
  };
  const place = ({ screenX, screenY, pointerId, target }: PointerEvent) => {
    if (!start?.window) return;
    const [x, y] = [screenX - start.pointer.x, screenY - start.pointer.y];
    if (!moved && Math.max(Math.abs(x), Math.abs(y)) <= clickPixels) return;
    // Only now, or the click would never reach what was pressed.
    if (!moved) (target as Element).setPointerCapture(pointerId);
    moved = true;
    // One that filled the screen has become smaller, and its bar stays below the pointer.
    const grip = ((start.pointer.x - start.window.x) * innerWidth) / start.width;
    windows.setWindowPosition(false, screenX - grip, start.window.y + y);
  };
  const move = (event: PointerEvent) => {
    if (event.buttons === 1) place(event);
  };
  const end = () => {
    start = undefined;
  };
  const up = (event: PointerEvent) => {
    // After a short drag, the window has got its size only now.
    if (moved) place(event);
    end();
  };
  const click = (event: Event) => {
    if (moved) event.stopPropagation();
    moved = false;
  };

  // As on the system's own title bars.
  const dblclick = (event: Event) => {
    if (dragAllowed(event)) windows.toggleMaximizeWindow();
  };

  // What is marked by the way would be dragged the next time, and not the window.
  const selectstart = (event: Event) => {
    if (start) event.preventDefault();
  };

  const handlers = {
    pointerdown: down,
    pointermove: move,
    pointerup: up,
    pointercancel: end,
    click,
    dblclick,
    selectstart,
  };
  for (const [type, handler] of Object.entries(handlers)) {
    page.addEventListener(type, handler as EventListener, { capture: true });
  }
}

function dragAllowed({ target }: Event): boolean {
  const element = target as Element;
  return !!element.closest(handles) && !element.closest(controls);
}
