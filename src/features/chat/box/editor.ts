import { baseKeymap } from 'prosemirror-commands';
import { history, redo, undo } from 'prosemirror-history';
import { keymap } from 'prosemirror-keymap';
import type { Node } from 'prosemirror-model';
import { EditorState, Selection } from 'prosemirror-state';
import { EditorView } from 'prosemirror-view';
import { fromHtml, schema, sliceOf, toVisibleText } from './schema';

/** What the box does with the editor's events; a true answer means that the key or paste is dealt with. */
export interface EditorEvents {
  /** `typed` when the text has changed, rather than only the cursor. */
  changed(typed: boolean): void;
  keyDown(event: KeyboardEvent): boolean;
  paste(event: ClipboardEvent): boolean;
  focused(focused: boolean): void;
}

/** Pauses between keys that are longer begin a new step for "undo". */
const undoPauseMsecs = 250;

const plugins = [
  history({ newGroupDelay: undoPauseMsecs }),
  keymap({ 'Mod-z': undo, 'Mod-y': redo, 'Shift-Mod-z': redo }),
  keymap(baseKeymap),
];

/** The text field of the message box. */
export class MessageEditor {
  private readonly view: EditorView;
  /** Where the cursor stands behind a blank that came with a name. */
  private behindOwnBlank: number | undefined;

  /** What stood there before is no change. */
  constructor(
    place: HTMLElement,
    attributes: Readonly<Record<string, string>>,
    events: EditorEvents,
    html = '',
  ) {
    this.view = new EditorView(place, {
      state: this.stateOf(fromHtml(html)),
      attributes,
      dispatchTransaction: (transaction) => {
        this.view.updateState(this.view.state.apply(transaction));
        if (transaction.docChanged) this.behindOwnBlank = undefined;
        events.changed(transaction.docChanged);
      },
      // Many people type one by habit.
      handleTextInput: (_, from, to, text) => text === ' ' && from === to && this.takeOwnBlank(from),
      handleKeyDown: (_, event) => events.keyDown(event),
      handlePaste: (_, event) => events.paste(event),
      // Files go to the box around it, and nothing else is dropped into a message.
      handleDrop: () => true,
      handleDOMEvents: {
        focus: (view) => {
          // Who types at once goes on at the cursor, which the browser puts to the beginning.
          view.focus();
          events.focused(true);
        },
        blur: () => events.focused(false),
      },
      clipboardTextSerializer: (slice) => slice.content.textBetween(0, slice.content.size, '\n'),
    });
  }

  private stateOf(doc: Node): EditorState {
    return EditorState.create({ doc, plugins, selection: Selection.atEnd(doc) });
  }

  get doc(): Node {
    return this.view.state.doc;
  }

  get isEmpty(): boolean {
    const { firstChild, childCount } = this.doc;
    return childCount === 1 && !firstChild?.childCount;
  }

  get hasContent(): boolean {
    return toVisibleText(this.doc).trim() !== '';
  }

  /** What stands before the cursor, from the beginning of the line or the last chip on. */
  get textBeforeCursor(): string {
    const { $from, empty } = this.view.state.selection;
    if (!empty) return '';
    const line = $from.parent.textBetween(0, $from.parentOffset, undefined, '\n');
    return line.slice(line.lastIndexOf('\n') + 1);
  }

  /** What was written before can be brought back by "undo". */
  replace(doc: Node): void {
    const { tr } = this.view.state;
    tr.replaceWith(0, tr.doc.content.size, doc.content);
    this.view.dispatch(tr.setSelection(Selection.atEnd(tr.doc)));
  }

  /** After sending, there is nothing to undo. */
  clear(): void {
    this.view.updateState(this.stateOf(schema.nodes.doc.createAndFill()!));
  }

  /** What was written earlier stands before whatever was written since. */
  putBack(doc: Node): void {
    if (this.isEmpty) this.replace(doc);
    else this.view.dispatch(this.view.state.tr.insert(0, doc.content));
  }

  /** Goes on below what is written. */
  startLine(): void {
    const { tr } = this.view.state;
    tr.setSelection(Selection.atEnd(tr.doc));
    if (tr.selection.$from.parent.childCount) tr.split(tr.selection.from);
    this.view.dispatch(tr);
  }

  prefix(text: string): void {
    if (!this.doc.textContent.startsWith(text)) this.view.dispatch(this.view.state.tr.insertText(text, 1));
  }

  insertText(text: string): void {
    this.view.dispatch(this.view.state.tr.replaceSelection(sliceOf(text)).scrollIntoView());
  }

  /** Puts a node in place of the characters before the cursor, with a blank behind it. */
  insert(node: Node, replacedCharacters: number, blankBehind: boolean): void {
    const { tr } = this.view.state;
    const { from, to } = tr.selection;
    tr.replaceWith(from - replacedCharacters, to, node);
    const behind = tr.selection.$from.nodeAfter?.text?.startsWith(' ');
    if (blankBehind && !behind) tr.insertText(' ');
    this.view.dispatch(tr.scrollIntoView());
    if (blankBehind && !behind) this.behindOwnBlank = tr.selection.from;
  }

  removeBeforeCursor(characters: number): void {
    const { tr } = this.view.state;
    const { from } = tr.selection;
    this.view.dispatch(tr.delete(from - characters, from));
  }

  private takeOwnBlank(position: number): boolean {
    const isThere = position === this.behindOwnBlank;
    this.behindOwnBlank = undefined;
    return isThere;
  }

  breakLine(): void {
    const tr = this.view.state.tr.deleteSelection();
    this.view.dispatch(tr.split(tr.selection.from).scrollIntoView());
  }

  focus(): void {
    this.view.focus();
  }

  get hasFocus(): boolean {
    return this.view.hasFocus();
  }

  setAttributes(attributes: Readonly<Record<string, string>>): void {
    this.view.setProps({ attributes });
  }

  destroy(): void {
    this.view.destroy();
  }
}
