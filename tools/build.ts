/** Builds the whole application into dist/. */
import { bundle } from './bundle.ts';
import { run } from './run-command.ts';

await Promise.all([run('ng', ['build', '--progress=false']), bundle()]);
