import { type FocusableElement, isTabbable, tabbable } from 'tabbable';
import type { WindowKeyboard } from '../contract/keyboard';

const textFields =
  'textarea, select, [contenteditable=true], input:not([type=button], [type=submit], [type=checkbox], [type=radio], [type=range])';

const asList = (nodes: Node | readonly Node[]) => ('nodeType' in nodes ? [nodes] : nodes);

/** Finds what can take the keyboard. */
export const FocusHelper = {
  /** Where people write. */
  isTextField: (target: EventTarget | null | undefined): target is HTMLElement =>
    target instanceof HTMLElement && target.matches(textFields),

  /** Of several, nobody knows which one is meant. */
  onlyTextFieldIn(element: Element): HTMLElement | undefined {
    const fields = [...element.querySelectorAll<HTMLElement>(textFields)];
    const [first, ...others] = fields.filter(
      (field) => field.checkVisibility() && !field.matches(':disabled'),
    );
    return others.length ? undefined : first;
  },

  /** Types for the user, who goes on in that field; without the keyboard, browsers forget where its cursor was. */
  typeAtCursor(keyboard: WindowKeyboard, field: HTMLInputElement, text: string): void {
    const pressed = document.activeElement as HTMLElement | null;
    keyboard.give(field);
    const end = field.value.length;
    const { selectionStart, selectionEnd } = document.activeElement === field ? field : {};
    field.setRangeText(text, selectionStart ?? end, selectionEnd ?? end, 'end');
    if (pressed?.matches('button:focus-visible')) pressed.focus({ preventScroll: true });
  },

  /** The node included, in the order of the Tab key. */
  getFocusableElements(node: Node | undefined): readonly FocusableElement[] {
    return node instanceof Element ? tabbable(node, { includeContainer: true }) : [];
  },

  /** Some panels have a thousand controls, and all of them would take their time. */
  firstControlIn: (node: Element) =>
    [node, ...node.querySelectorAll<HTMLElement>('*')].find((one): one is HTMLElement => isTabbable(one)),

  /** The first control in the first of the nodes that has one; answers whether there was any. */
  focusWithinNodes(nodes: Node | readonly Node[]): boolean {
    return focusOne(asList(nodes), FocusHelper.firstControlIn);
  },

  focusWithinNodesReverse(nodes: Node | readonly Node[]): boolean {
    return focusOne(asList(nodes).toReversed(), (node) => FocusHelper.getFocusableElements(node).at(-1));
  },
};

function focusOne(nodes: readonly Node[], choose: (node: Element) => Element | undefined): boolean {
  for (const node of nodes) {
    const element = node instanceof Element ? choose(node) : undefined;
    if (!element) continue;
    (element as HTMLElement).focus({ preventScroll: true });
    return true;
  }
  return false;
}
