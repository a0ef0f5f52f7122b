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

const options = {
  port: { type: 'string', default: '8190' },
  'control-port': { type: 'string' },
  pages: { type: 'string' },
  logins: { type: 'string' },
  callers: { type: 'string' },
  colleagues: { type: 'string', default: '0' },
  delay: { type: 'string', default: '0' },
} as const;

function fail(reason: unknown): never {
  console.error(reason);
  process.exit(1);
}

function read() {
  try {
    return parseArgs({ options }).values;
  } catch {
    return fail(
      `The practice server only knows the options --${Object.keys(options).join(', --')}, each with a value.`,
    );
  }
}

const values = read();

function numberOf(name: keyof typeof values): number {
  const text = values[name] ?? '';
  return /^\d+$/.test(text) ? Number(text) : fail(`--${name} needs a whole number, as in --${name}=20.`);
}

const colleagues = hire(numberOf('colleagues'));
const server = new Server({ port: numberOf('port'), pages: values.pages, delay: numberOf('delay') });
if (values.logins) keepLogins(server.logins, values.logins);
let control: string | undefined;
try {
  await server.start();
  grow(server, colleagues);
  if (values['control-port']) control = await startControl(server, numberOf('control-port'));
} catch (error) {
  const { code, port } = error as NodeJS.ErrnoException & { readonly port?: number };
  if (code === 'ERR_SOCKET_BAD_PORT') fail('Ports are numbers up to 65535.');
  fail(code === 'EADDRINUSE' ? `Port ${port} is in use; choose another, 0 for any.` : error);
}
// Somebody calls the team's line every so many seconds.
if (values.callers) server.callCenter.open(numberOf('callers'));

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
