/** For working on the application: a changed line of the user interface shows in the browser at once. */
import { writeFileSync } from 'node:fs';
import { bundle } from './bundle.ts';
import { freePort, startPracticeServer } from './practice-server.ts';
import { run } from './run-command.ts';

await bundle(true);
// It begins anew when it has changed, at the same address.
const { url } = await startPracticeServer([`--port=${await freePort()}`], ['--watch']);
// The page asks the address it came from, so the development server passes the server's paths on.
writeFileSync('dist/proxy.json', JSON.stringify({ '/v2': { target: url, ws: true, secure: false } }));
await run('ng', ['serve', '--proxy-config=dist/proxy.json', ...process.argv.slice(2)]);
