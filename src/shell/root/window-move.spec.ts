import { expect, it, vi } from 'vitest';
import { registerWindowMove } from './window-move';

async function setUp() {
  document.body.innerHTML =
    '<div data-area="TopBar"><span>Title</span><button>Close</button></div><p>Text</p>';
  const moves: (readonly [number, number])[] = [];
  const toggleMaximizeWindow = vi.fn();
  registerWindowMove({
    toggleMaximizeWindow,
    getWindowPosition: async () => ({ x: 100, y: 50 }),
    setWindowPosition: (_, left, top) => moves.push([left, top]),
  });
  const clicked = vi.fn();
  document.body.onclick = clicked;
  const drag = async (selector: string, ...path: readonly (readonly [number, number])[]) => {
    const element = document.querySelector(selector)!;
    element.setPointerCapture = () => {};
    const send = (type: string, [screenX, screenY] = [0, 0] as readonly number[], buttons = 1) =>
      element.dispatchEvent(new PointerEvent(type, { bubbles: true, buttons, screenX, screenY }));
    send('pointerdown', [10, 10]);
    await Promise.resolve();
    for (const point of path) send('pointermove', point);
    send('pointerup', path.at(-1), 0);
    element.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  };
  const doubleClick = (selector: string) =>
    document.querySelector(selector)!.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }));
  return { moves, clicked, drag, doubleClick, toggleMaximizeWindow };
}

it('moves the window by its bar, and leaves clicks alone', async () => {
  const { moves, clicked, drag } = await setUp();
  await drag('span', [12, 15]);
  expect([moves, clicked.mock.calls.length]).toEqual([[], 1]);

  await drag('span', [16, 10], [11, 9]);
  expect(moves).toEqual([
    [106, 50],
    [101, 49],
    [101, 49],
  ]);
  expect(clicked).toHaveBeenCalledOnce();

  await drag('button', [90, 90]);
  await drag('p', [90, 90]);
  expect(moves).toHaveLength(3);
  expect(clicked).toHaveBeenCalledTimes(3);
});

it('keeps the bar below the pointer when the window gets smaller on its way, and marks no text', async () => {
  const { moves, drag } = await setUp();
  const { innerWidth: before } = window;
  const selection = () => new Event('selectstart', { bubbles: true, cancelable: true });
  const marks: boolean[] = [];
  document.querySelector('span')!.addEventListener('pointermove', ({ target }) => {
    marks.push(target!.dispatchEvent(selection()));
    window.innerWidth = before / 2;
  });
  await drag('span', [210, 10]);
  window.innerWidth = before;
  expect(moves).toEqual([
    [300, 50],
    [255, 50],
  ]);
  expect([...marks, document.querySelector('p')!.dispatchEvent(selection())]).toEqual([false, true]);
});

it('makes the window large and small again by a double click on its bar', async () => {
  const { doubleClick, toggleMaximizeWindow } = await setUp();
  for (const selector of ['button', 'p', 'span']) doubleClick(selector);
  expect(toggleMaximizeWindow).toHaveBeenCalledOnce();
});
