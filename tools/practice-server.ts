import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';

/** Starts the built practice server beside this process and passes on what it prints, such as who can log in. */
export function startPracticeServer(options: readonly string[]): Promise<{ readonly url: string }> {
  const server = spawn('node', ['dist/practice-server/main.js', ...options], {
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
