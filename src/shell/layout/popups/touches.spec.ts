import { afterEach, expect, it, vi } from 'vitest';
import { ClosingTouches } from './touches';
import type { PopupTracking } from './tracking';

afterEach(() => document.body.replaceChildren());

it.each([
  ['a finger closes a menu', 'touch', 'menu', '', []],
  ['a finger closes a popup', 'touch', 'popup', '', []],
  ['a finger finds nothing to close', 'touch', '', '', ['click']],
  // After which the browser clicks the button of a form, for one.
  ['a finger has closed a menu, and then a key presses', 'key', 'menu', '', ['click']],
  ['a finger answers a call', 'touch', 'popup', 'data-stays-in-sight', ['click']],
  ['a mouse closes a popup', 'mouse', 'popup', '', ['click']],
])('%s', (_, pointerType, open, sign, expected) => {
  document.body.innerHTML = `<main ${sign}><button></button></main><div class="cdk-overlay-container"></div>`;
  const [main, overlays] = Array.from(document.body.children);
  if (open === 'menu') overlays!.innerHTML = '<div role="menu"></div>';
  const touches = new ClosingTouches({
    areBeside: () => open === 'popup',
  } as Partial<PopupTracking> as PopupTracking);
  const button = main!.querySelector('button')!;
  const pressed = vi.fn();
  button.addEventListener('click', ({ type }) => pressed(type));
  main!.addEventListener('pointerdown', (event) => touches.begin(event as PointerEvent), true);
  const close = (event: Event) => {
    overlays!.replaceChildren();
    touches.end(event, open === 'popup');
  };
  main!.addEventListener('click', close, true);
  const isKey = pointerType === 'key';
  const press = { bubbles: true, pointerType: isKey ? 'touch' : pointerType };
  button.dispatchEvent(new PointerEvent('pointerdown', press));
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: isKey ? 0 : 1 }));
  expect(pressed.mock.calls.flat()).toEqual(expected);
});
