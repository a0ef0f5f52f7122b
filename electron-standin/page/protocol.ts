import type { ContextMenuParams as AllParams } from 'electron';

/** What travels between the host and the `electron` module in a page, in batches. */
export type FromPage =
  /** The first message of every document: whatever the one before held has ended. */
  | readonly ['hello']
  | readonly ['send', channel: string, args: unknown[]]
  | readonly ['invoke', channel: string, args: unknown[], request: number]
  | readonly ['hand over', channel: string, message: unknown, ports: number[]]
  | readonly ['port', port: number, message: unknown]
  | readonly ['close port', port: number]
  | readonly ['context menu', params: ContextMenuParams]
  | readonly ['zoom', factor: number];

export type ToPage =
  /** The page may close or load something else. */
  | readonly ['leave']
  | readonly ['send', channel: string, args: unknown[]]
  | readonly ['reply', request: number, result: unknown]
  | readonly ['failure', request: number, message: string]
  | readonly ['port', port: number, message: unknown]
  | readonly ['close port', port: number];

export interface PageSettings {
  /** Name of the function that the browser puts on the page for messages to the host. */
  readonly binding: string;
  /** Name of the function that the host calls with its messages. */
  readonly inbox: string;
  /** Answers whether a key press is held back, while the page waits. */
  readonly keyUrl: string;
  readonly argv: readonly string[];
  readonly arch: string;
  readonly platform: string;
}

export type ContextMenuParams = Pick<
  AllParams,
  'x' | 'y' | 'isEditable' | 'selectionText' | 'misspelledWord' | 'dictionarySuggestions'
> & { readonly editFlags: Partial<AllParams['editFlags']> };

/** As the host's `before-input-event` gets it. */
export interface KeyInput {
  readonly type: 'keyDown' | 'keyUp';
  readonly key: string;
  readonly code: string;
  readonly isAutoRepeat: boolean;
  readonly isComposing: boolean;
  readonly shift: boolean;
  readonly control: boolean;
  readonly alt: boolean;
  readonly meta: boolean;
  readonly location: number;
  readonly modifiers: string[];
}
