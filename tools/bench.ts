/** Runs every `*.bench.ts` and prints each figure beside its yardstick, measured in the same run. */
import { globSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { needBrowser } from './programs.ts';
import { run } from './run-command.ts';

interface Figure {
  readonly name: string;
  readonly value: number;
  readonly unit: string;
  readonly yardstick: string;
  readonly yardstickValue: number;
  /** So many times the yardstick are fine. */
  readonly goal?: number;
}

const number = (figure: number) => figure.toLocaleString('en', { maximumSignificantDigits: 3 });

const wanted = process.argv.slice(2);
process.env.CHROMIUM = needBrowser();
// Whoever works with the usual pages goes on with them.
await run('node', ['tools/build.ts', '--pages=dist/bench/ui']);
process.env.PAGES = 'dist/bench/ui/browser';

for (const file of globSync('{src,practice-server,e2e}/**/*.bench.ts').sort()) {
  if (wanted.length && !wanted.some((word) => file.includes(word))) continue;
  const outfile = resolve('dist/bench', `${basename(file, '.ts')}.js`);
  await build({
    entryPoints: [file],
    outfile,
    bundle: true,
    platform: 'node',
    target: 'node24',
    format: 'esm',
    packages: 'external',
    logLevel: 'warning',
  });
  try {
    const { bench } = (await import(pathToFileURL(join(outfile)).href)) as { bench: () => Promise<Figure[]> };
    for (const { name, value, unit, yardstick, yardstickValue, goal } of await bench()) {
      const times = `${number(value / yardstickValue)} times${goal ? `, the goal is ${goal}` : ''}`;
      console.log(
        `${name}: ${number(value)} ${unit}; ${yardstick}: ${number(yardstickValue)} ${unit} (${times})`,
      );
    }
  } catch (error) {
    process.exitCode = 1;
    console.error(`${basename(file)} failed:`, error);
  }
}
process.exit();
