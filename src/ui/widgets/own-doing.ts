/** What changes so soon after a touch or a letter changes because of it. Later, with a slow server, people press once more. */
const ownMsecs = { pointerdown: 500, click: 500, keydown: 500, wheel: 500, input: 1000 };

const until = { press: 0, text: 0 };
/** On the screen. */
let pressedAt: readonly number[] = [];

export function followOwnDoing(): void {
  const options = { capture: true, passive: true };
  const press = ({ screenX, screenY }: PointerEvent) => {
    pressedAt = [screenX, screenY];
  };
  window.addEventListener('pointerdown', press, options);
  for (const type of ['pointerdown', 'click', 'keydown', 'wheel', 'input'] as const) {
    const begin = (event: Event) => {
      // Any other key presses something, as Escape does.
      const isText = event instanceof KeyboardEvent ? event.key.length === 1 : type === 'input';
      const by = isText ? 'text' : 'press';
      until[by] = Math.max(until[by], performance.now() + ownMsecs[type]);
    };
    window.addEventListener(type, begin, options);
  }
}

/** Whether something moves or goes because of what the user has just pressed. */
export const isPressed = () => performance.now() < until.press;
/** Or written. */
export const isOwnDoing = () => isPressed() || performance.now() < until.text;
/** Whether the mouse hasn't moved since it was pressed last. */
export const wasPressedAt = ({ screenX, screenY }: MouseEvent) =>
  pressedAt[0] === screenX && pressedAt[1] === screenY;
