import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { isAbsolute, join } from 'node:path';
import { type RolldownOutput, rolldown } from 'rolldown';

/**
 * The bundler writes a file for every set of screens that share something, hundreds of them, and a window would wait
 * for a hundred small answers. What several screens share goes into one file, unless it is large.
 */
export async function mergeChunks(folder: string): Promise<void> {
  const bundle = await rolldown({
    input: join(folder, 'main.js'),
    external: (id) => !/^[./]/.test(id),
    // The places in the sources, where the build has them.
    plugins: [
      {
        name: 'source-maps',
        load: (id) =>
          existsSync(`${id}.map`)
            ? { code: readFileSync(id, 'utf8'), map: readFileSync(`${id}.map`, 'utf8') }
            : undefined,
      },
    ],
    // Other files then take what they share with the first one from there.
    preserveEntrySignatures: 'allow-extension',
  });
  const { output } = await bundle.generate({
    dir: folder,
    minify: true,
    entryFileNames: 'main.js',
    chunkFileNames: '[name]-[hash].js',
    sourcemap: existsSync(join(folder, 'main.js.map')) && 'hidden',
    codeSplitting: {
      groups: [
        { name: 'main', tags: ['$initial'], priority: 1 },
        { name: 'shared', minShareCount: 2, maxModuleSize: 20_000 },
      ],
    },
  });
  await bundle.close();
  replaceFiles(folder, output);

  const page = join(folder, 'index.html');
  const html = readFileSync(page, 'utf8').replaceAll(/<link rel="modulepreload"[^>]*>/g, '');
  writeFileSync(page, html);
}

function replaceFiles(folder: string, output: RolldownOutput['output']): void {
  const chunks = output.filter((file) => file.type === 'chunk');
  for (const id of chunks.flatMap(({ moduleIds }) => moduleIds).filter(isAbsolute)) {
    rmSync(id);
    rmSync(`${id}.map`, { force: true });
  }
  for (const { fileName, code, map } of chunks) {
    writeFileSync(join(folder, fileName), code);
    if (map) writeFileSync(join(folder, `${fileName}.map`), map.toString());
  }
}
