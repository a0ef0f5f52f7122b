import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { createInterface } from 'node:readline';

/** The usual one, or the next that nobody else has. */
export async function freePort(port = 8190): Promise<number> {
  const server = createServer().listen(port);
  try {
    await once(server, 'listening');
    return port;
  } catch {
    return freePort(port + 1);
  } finally {
    server.close();
  }
}

/**
 * Starts the built practice server beside this process and passes on what it prints, such as who can log in. Options of
 * Node come first.
 */
export function startPracticeServer(
  options: readonly string[],
  ofNode: readonly string[] = [],
): Promise<{ readonly url: string }> {
  const server = spawn('node', [...ofNode, 'dist/practice-server/main.js', ...options], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  process.on('exit', () => server.kill());
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit());
  return new Promise((resolve) => {
    createInterface(server.stdout).on('line', (line) => {
      if (line.startsWith('{')) resolve(JSON.parse(line));
      else console.log(line);
    });
    server.on('exit', (code) => process.exit(code ?? 1));
  });
}
