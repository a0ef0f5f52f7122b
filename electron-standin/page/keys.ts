import type { KeyInput } from './protocol';

/** The host sees every key first and may hold it back, so the page waits for its answer. */
export function askHostBeforeKeys(url: string): void {
  const ask = (event: KeyboardEvent) => {
    if (!event.isTrusted || !heldBack(url, describe(event))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  addEventListener('keydown', ask, true);
  addEventListener('keyup', ask, true);
}

function heldBack(url: string, input: KeyInput): boolean {
  const request = new XMLHttpRequest();
  request.open('POST', url, false);
  try {
    request.send(JSON.stringify(input));
    return request.responseText === 'held back';
  } catch {
    return false; // the host is ending
  }
}

function describe(event: KeyboardEvent): KeyInput {
  return {
    type: event.type === 'keydown' ? 'keyDown' : 'keyUp',
    key: event.key,
    code: event.code,
    isAutoRepeat: event.repeat,
    isComposing: event.isComposing,
    shift: event.shiftKey,
    control: event.ctrlKey,
    alt: event.altKey,
    meta: event.metaKey,
    location: event.location,
    modifiers: [],
  };
}
