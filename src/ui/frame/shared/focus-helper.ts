import { type FocusableElement, tabbable } from 'tabbable';

const textFields =
  'textarea, select, [contenteditable=true], input:not([type=button], [type=submit], [type=checkbox], [type=radio], [type=range])';

const asList = (nodes: Node | readonly Node[]) => ('nodeType' in nodes ? [nodes] : nodes);

/** Finds what can take the keyboard. */
export const FocusHelper = {
  /** Where people write. */
  isTextField: (target: EventTarget | null | undefined): target is HTMLElement =>
    target instanceof HTMLElement && target.matches(textFields),

  /** The node included, in the order of the Tab key. */
  getFocusableElements(node: Node | undefined): readonly FocusableElement[] {
    return node instanceof Element ? tabbable(node, { includeContainer: true }) : [];
  },

  /** The first control in the first of the nodes that has one; answers whether there was any. */
  focusWithinNodes(nodes: Node | readonly Node[]): boolean {
    return focusOne(asList(nodes), (elements) => elements[0]);
  },

  focusWithinNodesReverse(nodes: Node | readonly Node[]): boolean {
    return focusOne(asList(nodes).toReversed(), (elements) => elements.at(-1));
  },
};

function focusOne(
  nodes: readonly Node[],
  choose: (elements: readonly FocusableElement[]) => FocusableElement | undefined,
): boolean {
  for (const node of nodes) {
    const element = choose(FocusHelper.getFocusableElements(node));
    if (!element) continue;
    element.focus({ preventScroll: true });
    return true;
  }
  return false;
}
