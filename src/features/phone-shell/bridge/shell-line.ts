import { readTagged } from '#api/codec/dispatch';
import { writeJson } from '#api/codec/json';
import { Message } from '#api/codec/message';
import type { Messenger } from '#foundation/messaging/messenger';
import { createWorkerLink } from '#foundation/messaging/port-messenger';

/** What a phone's shell puts on our page: it takes texts, and hands its own to the global `onShellMessage`. */
export interface ShellHandler {
  postMessage(text: string): void;
}

interface ShellGlobals {
  readonly nativeAndroid?: ShellHandler;
  readonly webkit?: { readonly messageHandlers?: { readonly native?: ShellHandler } };
  onShellMessage?(text: string): void;
}

/** Stands for a message of the server in a text between page and shell. */
interface Tagged {
  readonly apiMessage: object;
}

const isTagged = (value: unknown): value is Tagged =>
  typeof ((value as Tagged | null)?.apiMessage ?? undefined) === 'object';

const toShellText = (value: unknown): string =>
  JSON.stringify(value, (_, part) =>
    part instanceof Message ? ({ apiMessage: JSON.parse(writeJson(part)) } satisfies Tagged) : part,
  );

const fromShellText = (text: string): unknown =>
  JSON.parse(text, (_, part) => (isTagged(part) ? (readTagged(part.apiMessage) ?? part.apiMessage) : part));

/** One end of the line between page and shell. Each reaches the other as `Host`. */
export function createShellLine(
  post: (text: string) => void,
  receive: (callback: (text: string) => void) => void,
): Messenger {
  return createWorkerLink({
    postMessage: (batch) => post(toShellText(batch)),
    onmessage: (callback) => receive((text) => callback(fromShellText(text))),
  });
}

let line: Messenger | undefined;

/** The page's end. Where there is no shell, everything that is said goes nowhere. */
export function shellLine(): Messenger {
  const page = globalThis as ShellGlobals;
  const shell = page.nativeAndroid ?? page.webkit?.messageHandlers?.native;
  line ??= createShellLine(
    (text) => shell?.postMessage(text),
    (callback) => {
      page.onShellMessage = callback;
    },
  );
  return line;
}
