import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import type { CallInfo } from '../contract/os-integration';
import { batchArguments, CallCommands, replaceCommandPlaceholders } from './call-commands';

const call: CallInfo = {
  own: true,
  incoming: true,
  accepted: false,
  closed: false,
  sourceNumber: '+49 30 12',
  sourceDisplayName: '$(reboot); "x" %sourceNumber%\n~',
};

it.each([
  [
    ['crm', '%sourceNumber%'],
    ['crm', '+493012'],
  ],
  // Whatever callers name themselves stays one argument, and fills nothing itself.
  [
    ['crm', 'n=%sourceDisplayname%'],
    ['crm', 'n=$(reboot); "x" %sourceNumber% ~'],
  ],
  [
    ['~/crm', '%sourceNumber%%sourceNumber%', '%other%'],
    [`${homedir()}/crm`, '+493012%sourceNumber%', '%other%'],
  ],
  [['%appdata%/crm', ''], ['/data/crm']],
  [['crm', '%destinationNumber%'], undefined],
  [[' '], undefined],
])('%j runs as %j', ([executable, ...args], expected) => {
  expect(replaceCommandPlaceholders({ executable, args }, call, '/data/app', 'linux')).toEqual(expected);
});

it('lets no shell see what callers name themselves', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'calls-'));
  const commands = new CallCommands('/data/app', () => {});
  commands.config = {
    executeFileOnIncomingOwnCalls: { executable: 'touch', args: [`${folder}/%sourceDisplayname%`] },
  };
  commands.sendCallInfoToHost(call);
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual(['$(reboot); "x" %sourceNumber% ~']));
  rmSync(folder, { recursive: true });
});

it('quotes what the command interpreter of Windows would take for more than text', () => {
  expect(batchArguments(['a b.cmd', 'x" & del %PATH%']).at(-1)).toBe(
    '""a b.cmd" "x"" & del %%cd:~,%PATH%%cd:~,%""',
  );
});

it('runs the commands that fit the state of a call and are not switched off', () => {
  const run = vi.fn();
  const commands = new CallCommands('/data/app', () => {}, run);
  expect(commands.isSendCallInfoToHost()).toBeUndefined();
  commands.config = {
    executeFileOnIncomingOwnCalls: { executable: 'own' },
    executeFileOnIncomingAllCalls: { executable: 'all' },
    executeFileOnOwnCallsAccepted: { executable: 'accepted' },
    executeFileOnOwnCallsEnded: { executable: 'ended' },
  };
  expect(commands.isSendCallInfoToHost()).toBe('all');
  const ran = (change: Partial<CallInfo>) => {
    run.mockClear();
    commands.sendCallInfoToHost({ ...call, ...change });
    return run.mock.calls.map(([command]) => command[0]);
  };
  expect(ran({})).toEqual(['own', 'all']);
  expect(ran({ own: false })).toEqual(['all']);
  expect(ran({ accepted: true })).toEqual(['accepted']);
  expect(ran({ accepted: true, closed: true })).toEqual(['ended']);
  commands.settings = { executeFileOnAllCallsEnabled: false, executeFileOnOwnCallsEndedEnabled: false };
  // They may be switched on again.
  expect(commands.isSendCallInfoToHost()).toBe('all');
  expect([ran({}), ran({ closed: true })]).toEqual([['own'], []]);
  commands.config = { executeFileOnOwnCallsEnded: { executable: 'ended' } };
  expect(commands.isSendCallInfoToHost()).toBe('own');
});
