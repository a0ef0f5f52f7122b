/*
 * Turns a context menu event that the page has not handled into an offer to the host.
 */
import type { ContextMenuParams } from './protocol';

/** Pages may have menus of their own; everywhere else the host is asked for one. */
export function offerContextMenu(offer: (params: ContextMenuParams) => void): void {
  addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    // The path's first entry may lie inside an open shadow tree, where `event.target` would name
    // only the outer element.
    const target = event.composedPath()[0] as HTMLElement;
    const field = target.closest<HTMLInputElement>('input, textarea');
    const isEditable = field ? !field.readOnly && !field.disabled : target.isContentEditable;
    // A field's selection is cut from its value: "hello" from 1 to 3 gives "el".
    const selectionText = field
      ? field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
      : String(getSelection());
    const canCopy = selectionText !== '';
    offer({
      x: event.clientX,
      y: event.clientY,
      isEditable,
      selectionText,
      misspelledWord: '',
      dictionarySuggestions: [],
      editFlags: { canCut: isEditable && canCopy, canCopy, canPaste: isEditable, canSelectAll: true },
    });
  });
}
