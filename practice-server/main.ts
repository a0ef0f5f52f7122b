/**
 * Starts the practice server: `main.js [--port=8190] [--control-port=N] [--pages=dist/ui] [--logins=FILE] [--callers=SECONDS] [--colleagues=N] [--delay=MSECS]`, 0 being any free port.
 * With a file for the logins, nobody has to log in again after a restart.
 * Says who can log in, then prints its addresses as one line of JSON.
 */
import { parseArgs } from 'node:util';
import { sampleCode, samplePassword } from './company/accounts';
import { grow } from './company/growth';
import { keepLogins } from './company/kept-logins';
import { hire } from './company/people';
import { startControl } from './control/control';
import { Server } from './server';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8190' },
    'control-port': { type: 'string' },
    pages: { type: 'string' },
    logins: { type: 'string' },
    callers: { type: 'string' },
    colleagues: { type: 'string', default: '0' },
    delay: { type: 'string', default: '0' },
  },
});

const colleagues = hire(Number(values.colleagues));
const server = new Server({ port: Number(values.port), pages: values.pages, delay: Number(values.delay) });
if (values.logins) keepLogins(server.logins, values.logins);
try {
  await server.start();
  grow(server, colleagues);
} catch (error) {
  const taken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
  console.error(taken ? `Port ${values.port} is in use; choose another with --port=…, 0 for any.` : error);
  process.exit(1);
}
// Somebody calls the team's line every so many seconds.
if (values.callers) server.callCenter.open(Number(values.callers) || 30);
const control = values['control-port']
  ? await startControl(server, Number(values['control-port']))
  : undefined;

// Nobody wants to read thousands of them.
const { accounts } = server.logins;
const names = accounts
  .slice(0, accounts.length - colleagues.length)
  .map(({ user, secondFactors }) => user.userName + (secondFactors.length ? '*' : ''));
console.log(
  `Log in as ${names.join(', ')}; the password is "${samplePassword}" (* and then the code ${sampleCode}).`,
);
console.log(JSON.stringify({ url: server.url, control }));

// Whoever has started it as a part of itself takes it along, however that ends.
process.on('disconnect', () => process.exit());
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit());
