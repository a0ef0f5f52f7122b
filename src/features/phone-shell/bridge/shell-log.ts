import type { LogLevel } from '#foundation/contract/logging';

type Line = readonly [level: LogLevel, text: string];

const mostWaiting = 1000;
let waiting: Line[] | undefined = [];
let send: ((...line: Line) => void) | undefined;

/** Hands a line of the log to the shell; the first ones wait until the way there has loaded. */
export function logToShell(level: LogLevel, text: string): void {
  if (send) {
    send(level, text);
    return;
  }
  if (waiting?.length === 0) void connect();
  if (waiting && waiting.length < mostWaiting) waiting.push([level, text]);
}

async function connect(): Promise<void> {
  const { logBridge } = await import('./bridges');
  const bridge = logBridge();
  send = (level, text) => bridge.log(level, text);
  for (const line of waiting ?? []) send(...line);
  waiting = undefined;
}
